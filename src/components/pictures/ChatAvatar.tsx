import type { ChatSummary } from "../../records/ChatSummary.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { PhotoAvatar } from "./PhotoAvatar.tsx";
import { SavedMessagesAvatar } from "./SavedMessagesAvatar.tsx";

export function ChatAvatar({ chat, size }: { chat: ChatSummary; size: number }) {
  const areGroupsRound = useTheme((theme) => theme.circularGroupAvatars);
  if (chat.isSavedMessages) return <SavedMessagesAvatar size={size} />;
  const isGroup = chat.kind === "group" || chat.kind === "channel";
  return (
    <PhotoAvatar title={chat.title} photo={chat.photo} size={size} isSquare={isGroup && !areGroupsRound} />
  );
}
