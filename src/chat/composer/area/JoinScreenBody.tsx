/*
 * Shows who a chat is, with picture, title and member count, above a button to join it. All of it
 * follows the view model, and the joining itself is left to `JoinButton`, here in its detailed
 * form that words a pending request differently.
 */
import { shallowEqual, useSelector } from "../../../base/useSelector.ts";
import { PhotoAvatar } from "../../../components/pictures/PhotoAvatar.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import styles from "./ComposerArea.module.css";
import { JoinButton } from "./JoinButton.tsx";

/** Stands below the header in place of the transcript and the composer. */
export function JoinScreenBody({ vm }: { vm: ChatViewModel }) {
  const { t } = useL10n();
  const areGroupsRound = useTheme((theme) => theme.circularGroupAvatars);
  const { title, photo, memberCount, isGroup } = useSelector(
    vm,
    ({ title, photo, memberCount, isGroup }) => ({ title, photo, memberCount, isGroup }),
    shallowEqual,
  );
  // Only a group gets a square picture, and only if the theme doesn't round them. A count of 0
  // leaves the line out.
  return (
    <div className={styles.join}>
      <PhotoAvatar title={title} photo={photo} size={88} isSquare={isGroup && !areGroupsRound} />
      <h2 className={styles.title}>{title}</h2>
      {memberCount > 0 && (
        <span className={styles.members}>{t("chatMemberCount", { value1: memberCount })}</span>
      )}
      <JoinButton vm={vm} isDetailed />
    </div>
  );
}
