import type { FormattedText } from "../../../records/parse/text/FormattedText.ts";
import { CustomEmojiInText } from "../../../stickers/emoji/CustomEmojiInText.tsx";
import text from "../../richText/pieces/text.module.css";
import { splitSegments } from "../../richText/segments/splitSegments.ts";

/** A text in which nothing can be tapped, so that it can stand in a button. Custom emoji are all it may hold. */
export function EmojiText({ text: source, entities }: FormattedText) {
  return (
    <span dir="auto">
      {splitSegments(entities, 0, source.length).map(({ start, end, customEmojiId }) => {
        const part = source.slice(start, end);
        if (customEmojiId === undefined) return part;
        return <CustomEmojiInText key={start} className={text.emoji} id={customEmojiId} emoji={part} />;
      })}
    </span>
  );
}
