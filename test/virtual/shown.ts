import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import type { ChatMessage } from "../../src/records/ChatMessage.ts";

/** What of the loaded messages Telegram has, without those for later. */
export const arrived = (model: ChatViewModel): readonly ChatMessage[] =>
  model.messages.filter(({ id, isSending, isFailed }) => !isSending && !isFailed && !model.isForLater(id));

/** The user only passed it on. */
export const isForwarded = ({
  forwardSenderName,
  forwardFromUserId,
  forwardFromChatId,
}: ChatMessage): boolean => Boolean(forwardSenderName || forwardFromUserId || forwardFromChatId);

/** Everything that can be read in a message. */
export const textOf = ({ text, poll, document, voice }: ChatMessage): string =>
  // A recording is as long as there were words by then.
  [text, poll?.question.text, document?.fileName, voice && `w${voice.duration}.`].filter(Boolean).join(" ");
