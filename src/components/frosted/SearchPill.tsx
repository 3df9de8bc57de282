import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { AppIcon } from "../icons/AppIcon.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import { FrostedPill } from "./FrostedPill.tsx";
import styles from "./SearchPill.module.css";

/** Looks like a search field, and opens the search; without that it is only a label. */
export function SearchPill({ onTap }: { onTap?: () => void }) {
  const { l10n } = useL10n();
  const pill = (
    <FrostedPill className={classNames(styles.pill, text.callout)}>
      <AppIcon icon="search" size={16} />
      {l10n("topicChatSearch")}
    </FrostedPill>
  );
  return onTap ? (
    <Pressable className={styles.target} onTap={onTap}>
      {pill}
    </Pressable>
  ) : (
    pill
  );
}
