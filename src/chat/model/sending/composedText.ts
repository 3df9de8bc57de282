import type { draftMessage } from "../../../../protocol/generated/td.ts";
import { presentTime } from "../../../base/presentTime.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import type { FormattedText } from "../../../records/parse/text/FormattedText.ts";
import { TDParse } from "../../../records/TDParse.ts";
import {
  type ComposedText,
  emptyText,
  plainFormats,
  type TextEntityInput,
} from "../records/TextEntityInput.ts";
import { topicAddress } from "../topicAddress.ts";

/** A text that Telegram has, ready to be edited. What TDLib finds by itself, such as links, is left out. */
export function composedText({ text, entities }: FormattedText): ComposedText {
  return { text, entities: entities.map(toInput).filter((entity) => entity !== undefined) };
}

/** A message's text or caption, as the input field takes it. */
export function editableText(message: ChatMessage): ComposedText {
  const text = ChatMessage.editableComposerText(message);
  return text === "" ? emptyText : composedText({ text, entities: message.sourceEntities });
}

function toInput(entity: MessageTextEntity): TextEntityInput | undefined {
  const type = inputType(entity);
  return type && { "@type": "textEntity", offset: entity.offset, length: entity.length, type };
}

function inputType({
  type,
  url,
  userId,
  customEmojiId,
  language = "",
  time,
}: MessageTextEntity): TextEntityInput["type"] {
  switch (type) {
    case "textEntityTypeTextUrl":
      return { "@type": type, url: url ?? "" };
    case "textEntityTypeMentionName":
      return { "@type": type, user_id: userId ?? 0 };
    case "textEntityTypeCustomEmoji":
      return { "@type": type, custom_emoji_id: customEmojiId ?? 0n };
    case "textEntityTypePreCode":
      return { "@type": type, language };
    case "textEntityTypeDateTime":
      return time;
    default:
      return plainFormats.has(type) ? ({ "@type": type } as TextEntityInput["type"]) : undefined;
  }
}

/** Without the blanks at both ends; the formatting moves along. */
export function trimmed({ text, entities }: ComposedText): ComposedText {
  const start = text.length - text.trimStart().length;
  const result = text.trim();
  return {
    text: result,
    entities: entities.flatMap((entity) => {
      const from = Math.max(0, startOf(entity) - start);
      const to = Math.min(result.length, endOf(entity) - start);
      return from < to ? [{ ...entity, offset: from, length: to - from }] : [];
    }),
  };
}

/** The text without one part of it; what was formatted there goes with it. */
export function without({ text, entities }: ComposedText, from: number, to: number): ComposedText {
  const moved = (position: number) => (position <= from ? position : Math.max(from, position - (to - from)));
  return {
    text: text.slice(0, from) + text.slice(to),
    entities: entities.flatMap((entity) => {
      const offset = moved(startOf(entity));
      const length = moved(endOf(entity)) - offset;
      return length > 0 ? [{ ...entity, offset, length }] : [];
    }),
  };
}

export const startOf = (entity: TextEntityInput): number => entity.offset ?? 0;
export const endOf = (entity: TextEntityInput): number => startOf(entity) + (entity.length ?? 0);

export function isFree(from: number, to: number, entities: readonly TextEntityInput[]): boolean {
  return entities.every((entity) => to <= startOf(entity) || endOf(entity) <= from);
}

const publicMention = /(?<![\w@])@[A-Za-z0-9_]{4,32}/g;

/** Marks names after "@" that nothing marks yet. */
export function withPublicMentions({ text, entities }: ComposedText): ComposedText {
  const all = [...entities];
  for (const match of text.matchAll(publicMention)) {
    const length = match[0].length;
    if (!isFree(match.index, match.index + length, all)) continue;
    all.push({
      "@type": "textEntity",
      offset: match.index,
      length,
      type: { "@type": "textEntityTypeMention" },
    });
  }
  return { text, entities: all };
}

/** Both texts, the second on a new line. */
export function joined(first: ComposedText, second: ComposedText): ComposedText {
  if (first.text.trim() === "") return second;
  const start = first.text.length + 1;
  const moved = second.entities.map((entity) => ({ ...entity, offset: startOf(entity) + start }));
  return { text: `${first.text}\n${second.text}`, entities: [...first.entities, ...moved] };
}

/** A TDLib `draftMessage` or nothing, as text. */
export function draftOf(draft: draftMessage | undefined): ComposedText {
  const formatted = draft?.content["@type"] === "draftMessageContentText" && draft.content.text;
  if (!formatted || formatted.text === "") return emptyText;
  return composedText({ text: formatted.text, entities: TDParse.textEntities(formatted) });
}

/** The request that makes a text the chat's draft; an empty one clears it. */
export function draftRequest(chatId: number, { text, entities }: ComposedText, topicId?: number) {
  const date = Math.floor(presentTime() / 1000);
  const formatted = { "@type": "formattedText", text, entities } as const;
  const content = { "@type": "draftMessageContentText", text: formatted } as const;
  return {
    "@type": "setChatDraftMessage",
    chat_id: chatId,
    ...topicAddress(topicId),
    ...(text.trim() !== "" && { draft_message: { "@type": "draftMessage", date, content } as const }),
  } as const;
}
