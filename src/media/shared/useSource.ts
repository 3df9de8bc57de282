import { usePeople } from "../../people/usePeople.ts";
import { useWriter } from "../../people/useWriter.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { useSharedMedia } from "./useMediaActions.ts";

/** Where a row's message is from, in the names that its chat and its sender have now. */
export function useSource(message: ChatMessage): { readonly chat: string; readonly sender: string } {
  const media = useSharedMedia();
  const { name } = useWriter(message, "");
  const chat = usePeople(media.sourceChatId(message), () => media.sourceTitle(message));
  return { chat, sender: message.isOutgoing ? "" : name };
}
