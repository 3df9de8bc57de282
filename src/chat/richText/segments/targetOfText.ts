import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import { telegramLink } from "../../../tdlib/telegramLink.ts";
import { addressesIn, asRead } from "../../links/addressesIn.ts";

/** What a tap on formatted text leads to. */
export type TextTarget =
  | { readonly link: string; readonly text: string }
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
        return entity.url ? { link: entity.url, text: wholeWords(text, entity) } : undefined;
      case "textEntityTypeUrl":
        return { link: own, text: wholeWords(text, entity) };
      case "textEntityTypeMention":
      case "textEntityTypeMentionName":
        return own.startsWith("@") ? { link: telegramLink(own.slice(1)), text: own } : undefined;
      case "textEntityTypeBotCommand":
        return { command: own.trim() };
      case "textEntityTypeEmailAddress":
        return { link: `mailto:${own}`, text: own };
      case "textEntityTypePhoneNumber":
        return { link: `tel:${own.replace(/[^0-9+]/g, "")}`, text: own };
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

const longestAddress = 100;

/** The link may lie on a part of what reads as an address. */
function wholeWords(text: string, entity: MessageTextEntity): string {
  const own = textOf(text, entity);
  const start = Math.max(0, entity.offset);
  const end = entity.offset + entity.length;
  // Names beside each other, as in "bank.example | news.example", are several.
  const before = /[^|,;]*$/.exec(text.slice(Math.max(0, start - longestAddress), start))![0];
  const after = text.slice(end, end + longestAddress);
  const [head] = acrossEdge(before, own.slice(0, longestAddress));
  const [, tail] = acrossEdge(own.slice(-longestAddress), after);
  return head + own + tail;
}

/** What an address has on either side of where two texts meet. */
function acrossEdge(left: string, right: string): readonly [string, string] {
  const none = ["", ""] as const;
  if (!/\S$/.test(left) || !/^\n?\S/.test(right)) return none;
  const edge = asRead(left).length;
  const read = asRead(left + right);
  const across = addressesIn(read).find(({ start, end }) => start < edge && end > edge);
  return across ? [read.slice(across.start, edge), read.slice(edge, across.end)] : none;
}
