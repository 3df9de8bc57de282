/*
 * Shows one blocked user with picture, name and a button that lifts the block. Name and photo are
 * looked up by the id, so the caller passes only that and a callback; the callback does the work,
 * and its failure is told from here.
 */
import { useId } from "react";
import { classNames } from "../../base/classNames.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useFocusHeir } from "../../components/rows/useFocusHeir.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { usePeople, usePerson } from "../../people/usePeople.ts";
import text from "../../theme/text.module.css";
import styles from "./BlockedUserRow.module.css";

interface BlockedUserRowProps {
  userId: number;
  /**
   * Has to reject when the block couldn't be lifted, as the row learns of a failure in no other
   * way.
   */
  onUnblock: () => Promise<void>;
}

export function BlockedUserRow({ userId, onUnblock }: BlockedUserRowProps) {
  const { l10n } = useL10n();
  // Ties the name to the button: the button reads the same on each row, and a screen reader can
  // add whose it is.
  const nameId = useId();
  const row = useFocusHeir<HTMLDivElement>();
  const name = usePeople(userId, (people) => people.nameOf(userId));
  const photo = usePerson(userId)?.photo;
  return (
    <div ref={row} className={styles.row}>
      <PhotoAvatar title={name} photo={photo} size={44} />
      <span id={nameId} dir="auto" className={classNames(styles.name, text.oneLine, text.bodyLarge)}>
        {name}
      </span>
      <Pressable
        className={classNames(styles.unblock, text.footnote)}
        aria-describedby={nameId}
        onTap={() => void onUnblock().catch(showFailure)}
      >
        {l10n("privacyUnblock")}
      </Pressable>
    </div>
  );
}
