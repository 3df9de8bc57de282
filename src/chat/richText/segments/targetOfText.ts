import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import { telegramLink } from "../../../tdlib/telegramLink.ts";

/** What a tap on formatted text leads to. */
export type TextTarget =
  | { readonly link: string }
  | { readonly userId: number; readonly name: string }
  | { readonly command: string };

/** The innermost entity that says something decides. It counts as a whole, however its text is cut up by others. */
export function targetOfText(text: string, entities: readonly MessageTextEntity[]): TextTarget | undefined {
  const mentioned = entities.findLast(
    ({ type, userId }) => type === "textEntityTypeMentionName" && userId !== undefined,
  );
  if (mentioned) return { userId: mentioned.userId!, name: textOf(text, mentioned) };
  for (const entity of entities.toReversed()) {
    const own = textOf(text, entity);
    switch (entity.type) {
      case "textEntityTypeTextUrl":
        return entity.url ? { link: entity.url } : undefined;
      case "textEntityTypeUrl":
        return { link: own };
      case "textEntityTypeMention":
      case "textEntityTypeMentionName":
        return own.startsWith("@") ? { link: telegramLink(own.slice(1)) } : undefined;
      case "textEntityTypeBotCommand":
        return { command: own.trim() };
      case "textEntityTypeEmailAddress":
        return { link: `mailto:${own}` };
      case "textEntityTypePhoneNumber":
        return { link: `tel:${own.replace(/[^0-9+]/g, "")}` };
      case "textEntityTypeHashtag":
      case "textEntityTypeCashtag":
      case "textEntityTypeBankCardNumber":
        return undefined;
    }
  }
  return undefined;
}

function textOf(text: string, { offset, length }: MessageTextEntity): string {
  return text.slice(Math.max(0, offset), offset + length);
}
