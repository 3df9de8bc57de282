import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { AppIcon } from "../icons/AppIcon.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import { FrostedPill } from "./FrostedPill.tsx";
import styles from "./SearchPill.module.css";

/** Looks like a search field, and opens the search. */
export function SearchPill({ onTap }: { onTap: () => void }) {
  const { l10n } = useL10n();
  return (
    <Pressable className={styles.target} onTap={onTap}>
      <FrostedPill className={classNames(styles.pill, text.callout)}>
        <AppIcon icon="search" size={16} />
        {l10n("topicChatSearch")}
      </FrostedPill>
    </Pressable>
  );
}
