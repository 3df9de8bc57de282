import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { type AvailableReactions, spelledAs } from "../../model/actions/availableReactions.ts";
import styles from "./reactions.module.css";

const quickReactions = ["👍", "❤️", "🔥", "🎉", "😁", "😢", "😡"];

interface ReactionBarProps {
  /** Undefined for all. */
  available?: AvailableReactions;
  isChosen: (emoji: string) => boolean;
  onReact: (emoji: string) => void;
  onExpand: () => void;
}

/** The reactions that are used most, and the way to all others. */
export function ReactionBar({ available, isChosen, onReact, onExpand }: ReactionBarProps) {
  const { l10n } = useL10n();
  return (
    <div data-ground="solid" className={styles.bar}>
      {quickReactions
        .filter((emoji) => !available || spelledAs(emoji, available))
        .map((emoji) => (
          <Pressable
            key={emoji}
            role="menuitemcheckbox"
            aria-checked={isChosen(emoji)}
            className={styles.quick}
            onTap={() => onReact(emoji)}
          >
            {emoji}
          </Pressable>
        ))}
      <Pressable
        role="menuitem"
        aria-expanded={false}
        className={styles.expand}
        label={l10n("topicChatExpand")}
        onTap={onExpand}
      >
        <AppIcon icon="chevronDown" size={18} />
      </Pressable>
    </div>
  );
}
