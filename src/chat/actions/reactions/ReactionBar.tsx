import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { type AvailableReactions, spelledAs } from "../../model/actions/availableReactions.ts";
import styles from "./reactions.module.css";

const quickReactions = ["👍", "❤️", "🔥", "🎉", "😁", "😢", "😡"];

interface ReactionBarProps {
  /** Undefined for all. */
  available?: AvailableReactions;
  onReact: (emoji: string) => void;
  onExpand: () => void;
}

/** The reactions that are used most, and the way to all others. */
export function ReactionBar({ available, onReact, onExpand }: ReactionBarProps) {
  const { l10n } = useL10n();
  return (
    <div data-ground="solid" className={styles.bar}>
      {quickReactions
        .filter((emoji) => !available || spelledAs(emoji, available))
        .map((emoji) => (
          <Pressable key={emoji} className={styles.quick} onTap={() => onReact(emoji)}>
            {emoji}
          </Pressable>
        ))}
      <Pressable className={styles.expand} label={l10n("topicChatExpand")} onTap={onExpand}>
        <AppIcon icon="chevronDown" size={18} />
      </Pressable>
    </div>
  );
}
