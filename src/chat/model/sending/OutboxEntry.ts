import type { MessageSender } from "../../../../protocol/generated/td.ts";
import type { ForwardOptions } from "../records/ForwardOptions.ts";
import type { MediaSendItem, MediaSendQuality } from "../records/MediaSendResult.ts";
import type { MessageContentInput } from "./contents.ts";

/** One message that Telegram doesn't have yet. */
export interface OutboxPart {
  content: MessageContentInput;
  /** A picked file that isn't ready yet; until then the content has it as it was picked. */
  item?: MediaSendItem;
  /** What was spoken, until it is in a file: in base64. */
  recording?: string;
  /** The message whose file it sends, by a number that the file has in this run alone. */
  readonly source?: { readonly chatId: number; readonly messageId: number };
  /** The failed message that it takes the place of, until that is deleted. */
  replaces?: number;
  /** Once TDLib has named it. */
  id?: number;
  /** What TDLib calls it since Telegram refused it, until that is written down. */
  failedId?: number;
  /** After TDLib was asked to send it. */
  isTakenBack?: boolean;
}

/** A message that is to have other words. */
export interface EditedMessage {
  messageId: number;
  /** Where it stands in a forum. */
  readonly topicId?: number;
  readonly isCaption: boolean;
  isCaptionAbove?: boolean;
  /** What it said when the user changed it, and what they had wanted it to say: nobody else wrote that meanwhile. */
  readonly known?: readonly string[];
}

/** What one action of the user sends. */
export interface OutboxEntry {
  /** More than one make an album. */
  parts: OutboxPart[];
  /** The message that is answered. */
  replyTo?: number;
  /** The story of the chat that is answered. */
  readonly storyId?: number;
  /** Of a forum. */
  readonly topicId?: number;
  /** The message whose comments it joins. */
  readonly threadId?: number;
  /** Nobody's device makes a sound for it. */
  readonly isSilent?: boolean;
  /** The only part is the new text of a message that Telegram has. */
  readonly edited?: EditedMessage;
  /** The parts are messages of another chat. */
  forwarded?: ForwardOptions & { readonly fromChatId: number };
  /** Chosen just before, so that Telegram has to agree first: nobody posts under another name than they see. */
  sendAs?: MessageSender;
  /** The price of each message. */
  stars: number;
  sendDate?: number;
  /** When the user sent it. */
  date: number;
  /** What picked files are made ready for. */
  readonly quality?: MediaSendQuality;
  readonly sendAsFile?: boolean;
  /** Nobody has looked for links and names in its words yet. */
  isPlain?: boolean;
  /** "asked": TDLib was told. Whether it has the message is known once it names it, or in the next run. */
  state: "waiting" | "asked" | "refused";
  /** The chat's newest message when TDLib was told. */
  after?: number;
  /** Why it was refused. */
  reason?: string;
}
