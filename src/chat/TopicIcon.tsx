import type { ForumTopic } from "../channels/topics/ForumTopic.ts";
import { AppIcon } from "../components/icons/AppIcon.tsx";
import { CustomEmojiView } from "../stickers/emoji/CustomEmojiView.tsx";

interface TopicIconProps {
  topic: Pick<ForumTopic, "iconCustomEmojiId" | "iconColor">;
  size: number;
}

/** The emoji that a topic was given, or the sign of all topics in its colour. */
export function TopicIcon({ topic, size }: TopicIconProps) {
  const { iconCustomEmojiId: id, iconColor } = topic;
  if (id !== 0n) return <CustomEmojiView customEmojiId={id} size={size} />;
  const color = iconColor
    ? `#${(iconColor & 0xffffff).toString(16).padStart(6, "0")}`
    : "var(--color-secondary-label)";
  return <AppIcon icon="topicsSolid" size={size} color={color} />;
}
