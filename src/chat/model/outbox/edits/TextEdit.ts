import type { MessageContentInput } from "../../sending/contents.ts";

/** New words for a message that Telegram has. */
export interface TextEdit {
  messageId: number;
  /** Where it stands in a forum. */
  readonly topicId?: number;
  readonly isCaption: boolean;
  isCaptionAbove?: boolean;
  /** What it said when the user changed it, and what they had wanted it to say: nobody else wrote that meanwhile. */
  readonly known: readonly string[];
  content: MessageContentInput;
  /** When the user began to change it. */
  readonly date: number;
}
