import type { ChatViewModel } from "../../model/ChatViewModel.ts";

type ComposerAreaKind = "input" | "botStart" | "join" | "mute" | "notice";

type ComposerRights = Pick<
  ChatViewModel,
  | "editing"
  | "isBot"
  | "isInitialLoadDone"
  | "messages"
  | "botStartSent"
  | "startParameter"
  | "canSendMessages"
  | "isMember"
  | "canJoin"
  | "isChannel"
>;

/** What stands at the foot of a conversation. */
export function composerAreaKind(chat: ComposerRights): ComposerAreaKind {
  if (chat.editing) return "input";
  if (chat.canSendMessages) {
    const isNewBot = chat.isBot && chat.isInitialLoadDone && chat.messages.length === 0 && !chat.botStartSent;
    return isNewBot || chat.startParameter ? "botStart" : "input";
  }
  if (!chat.isMember && chat.canJoin) return "join";
  return chat.isChannel && chat.isMember ? "mute" : "notice";
}
