import { ChatMessage } from "../records/ChatMessage.ts";

interface Writer {
  /** A user, or a chat when below 0. */
  readonly id: number | undefined;
  /** What they are called where who they are is hidden. */
  readonly name?: string;
}

/** Who wrote a message. To TDLib the user sent all that they have saved: it is incoming where others wrote it. */
export function writerOf(message: ChatMessage, myId: number | undefined): Writer {
  const { chatId, isOutgoing, senderId } = message;
  if (isOutgoing || chatId === undefined || chatId !== myId) return { id: senderId };
  return { id: ChatMessage.originId(message), name: message.forwardSenderName };
}
