import { AppStrings } from "../../../l10n/AppStrings.ts";
import { DateText } from "../../../l10n/DateText.ts";
import { listed } from "../../../l10n/listed.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { lifetimeText } from "../../../media/vanishing/lifetimeText.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { previewText } from "../../../records/previewText.ts";
import { pollLabel } from "./pollLabel.ts";

/** A message is heard to its end; posts that are longer have their text to go through. */
const longestText = 5000;

interface Surroundings {
  /** Names the other one of a private chat. */
  readonly chatTitle: string;
  /** The other side has read it. */
  readonly isRead: boolean;
}

/** A row of messages in words: whose, when, where from, what, and what became of it. */
export function messageLabel(messages: readonly ChatMessage[], { chatTitle, isRead }: Surroundings): string {
  const first = messages[0]!;
  if (first.isService) return messages.map(wordsOf).join(" ");
  const texts = messages.flatMap((message) => [wordsOf(message), lifetimeText(message) ?? ""]);
  const sender = first.isOutgoing ? AppStrings.t("chatMeLabel") : first.senderName || chatTitle;
  return listed(
    sender,
    DateText.separatorLabel(first.date),
    ...origins(first),
    ...texts,
    ...messages.flatMap(reactionsTo),
    ...states(messages.at(-1)!, isRead),
  );
}

function origins({ replyToSenderName, forwardSenderName }: ChatMessage): string[] {
  return [
    replyToSenderName ? AppStrings.t("messageInReplyTo", { value1: replyToSenderName }) : "",
    forwardSenderName ? telegramText("messageBubbleForwardedFrom", { value1: forwardSenderName }) : "",
  ];
}

const reactionsTo = ({ reactions }: ChatMessage): string[] =>
  reactions.flatMap(({ emoji, count }) => (emoji ? `${emoji} ${count}` : []));

/** A caption alone wouldn't tell that there is a picture. */
function wordsOf(message: ChatMessage): string {
  const text = previewText(message, { longest: longestText });
  if (message.poll) return `${text} ${pollLabel(message.poll)}`;
  const isPhoto = message.contentType === "messagePhoto";
  if (!isPhoto && message.contentType !== "messageVideo") return text;
  const kind = telegramText(isPhoto ? "composerImagePreview" : "chatVideoPlaceholder");
  return text === kind ? kind : `${kind} ${text}`;
}

function states(message: ChatMessage, isRead: boolean): string[] {
  const found = message.isEdited ? [AppStrings.t("messageStateEdited")] : [];
  if (message.isFailed) found.push(AppStrings.t("messageStateFailed"));
  else if (message.isSending) found.push(AppStrings.t("messageStateSending"));
  else if (message.isOutgoing) found.push(AppStrings.t(isRead ? "messageStateRead" : "messageStateSent"));
  return found;
}
