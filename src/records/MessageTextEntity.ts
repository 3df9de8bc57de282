import type { textEntityTypeDateTime } from "../../protocol/generated/td.ts";
import type { MediaAttachment } from "./MessageMedia.ts";
import type { RichMessageTableCell } from "./RichMessageTableCell.ts";

/** Formatting of a part of a text. Offsets count UTF-16 code units, as JavaScript's strings do. */
export interface MessageTextEntity {
  readonly offset: number;
  /** Always 1 or more. */
  readonly length: number;
  /** TDLib's name, such as "textEntityTypeBold". */
  readonly type: string;
  readonly url?: string;
  readonly userId?: number;
  readonly customEmojiId?: bigint;
  readonly language?: string;
  /** The words name this time, which others may have to be told in other words. */
  readonly time?: textEntityTypeDateTime;
  /** The rows of a table, whose words stand in the text as well. */
  readonly rows?: readonly (readonly RichMessageTableCell[])[];
  readonly picture?: PictureInText;
}

/** The text only names it. */
export interface PictureInText extends Pick<MediaAttachment, "image" | "imageWidth" | "imageHeight"> {
  readonly hasSpoiler?: boolean;
}

export interface CustomEmojiEntity {
  readonly customEmojiId: bigint;
}

export const MessageTextEntity = {
  isPreBlock: (entity: MessageTextEntity): boolean =>
    entity.type === "textEntityTypePre" || entity.type === "textEntityTypePreCode",

  isBlockQuote: (entity: MessageTextEntity): boolean =>
    entity.type === "textEntityTypeBlockQuote" || MessageTextEntity.isExpandableBlockQuote(entity),

  isExpandableBlockQuote: (entity: MessageTextEntity): boolean =>
    entity.type === "textEntityTypeExpandableBlockQuote",

  /** A table, picture or formula between the lines. A formula within one has another type. */
  isPageBlock: (entity: MessageTextEntity): boolean => entity.type.startsWith("pageBlock"),
};
