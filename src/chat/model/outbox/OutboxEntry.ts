import type { MessageSender } from "../../../../protocol/generated/td.ts";
import type { ForwardOptions } from "../records/ForwardOptions.ts";
import type { MediaSendItem, MediaSendQuality } from "../records/MediaSendResult.ts";
import type { MessageContentInput } from "../sending/contents.ts";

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
  /** When the user took it back; only if that was after TDLib had been asked to send it. */
  takenBackAt?: number;
}

/**
 * How far it is.
 * - `held`: the user is being asked something, such as whether they pay for it.
 * - `waiting`: it is sent when its turn comes.
 * - `asked`: TDLib was told, and Telegram hasn't answered.
 * - `failed`: Telegram refused it. TDLib shows it; this copy is for when TDLib loses it.
 * - `refused`: nobody but the outbox has it, until the user tries again.
 * - `unsure`: an earlier run was to send it, and nobody has found out yet what became of it.
 */
export type OutboxState = "asked" | "failed" | "held" | "refused" | "unsure" | "waiting";

/** What one action of the user sends. */
export interface OutboxEntry {
  /** More than one make an album. */
  parts: OutboxPart[];
  /** The message that is answered. */
  replyTo?: number;
  /** The story of the chat that is answered. */
  readonly storyId?: number;
  /** Of a forum. */
  topicId?: number;
  /** The message whose comments it joins. */
  readonly threadId?: number;
  /** Nobody's device makes a sound for it. */
  readonly isSilent?: boolean;
  /** The parts are messages of another chat. */
  forwarded?: ForwardOptions & { readonly fromChatId: number };
  /** Whose name stood beside the field, where there is a choice: nobody posts under another one than they see. */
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
  state: OutboxState;
  /** The chat's newest message when TDLib was told, or when it was refused; absent before. */
  after?: number;
  /** Why it was refused. */
  reason?: string;
  /** It was refused because Telegram wouldn't tell whether it has it. */
  mayHaveArrived?: boolean;
}
