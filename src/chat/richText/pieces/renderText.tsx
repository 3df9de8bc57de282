import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { rightToLeft } from "../../../base/rightToLeft.ts";
import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import { CustomEmojiInText } from "../../../stickers/emoji/CustomEmojiInText.tsx";
import { copyOnTap } from "../copy/copyOnTap.ts";
import "../copy/copySelectedText.ts";
import { formatMark } from "../copy/formatMark.ts";
import { splitLinks } from "../segments/splitLinks.ts";
import { splitSegments, type TextSegment } from "../segments/splitSegments.ts";
import { targetOfText } from "../segments/targetOfText.ts";
import { Latex } from "./Latex.tsx";
import { linkDirection } from "./linkDirection.ts";
import { MarkedTime } from "./MarkedTime.tsx";
import { TextLink } from "./TextLink.tsx";
import styles from "./text.module.css";

export interface RenderedText {
  readonly text: string;
  /** What is marked within the lines. */
  readonly entities: readonly MessageTextEntity[];
  /** The tables, pictures and formulas between them. */
  readonly blocks: readonly MessageTextEntity[];
  /** Keys of the spoilers that are open. */
  readonly revealed: ReadonlySet<string>;
  readonly onReveal: (spoiler: string) => void;
  /** What a tap on a bot command does. */
  readonly onCommand?: (command: string) => void;
  /** Code blocks stand within the lines, like short code. */
  readonly hasInlineBlocks?: boolean;
  readonly links?: "withDomains" | "withoutDomains";
}

/** Everything from `start` to `end`, as children of a line of text. */
export function renderText(from: RenderedText, start: number, end: number): ReactNode[] {
  return splitSegments(from.entities, start, end).map((segment) => renderSegment(from, segment));
}

function renderSegment(from: RenderedText, segment: TextSegment): ReactNode {
  const { start, end, entities, customEmojiId, time } = segment;
  const text = from.text.slice(start, end);
  if (text === "\n") return text;
  const format = formatMark(entities);

  const spoiler = entities.find(({ type }) => type === "textEntityTypeSpoiler");
  const spoilerKey = spoiler && `${spoiler.offset}:${spoiler.length}`;
  if (spoilerKey !== undefined && !from.revealed.has(spoilerKey)) {
    return (
      <Spoiler
        key={start}
        className={classOf(entities)}
        format={format}
        isEmoji={customEmojiId !== undefined}
        onReveal={() => from.onReveal(spoilerKey)}
      >
        {text}
      </Spoiler>
    );
  }
  if (customEmojiId !== undefined) {
    return (
      <CustomEmojiInText
        key={start}
        className={styles.emoji}
        id={customEmojiId}
        emoji={text}
        format={format}
      />
    );
  }
  if (entities.length === 0) return renderLinks(from, text, start);

  const className = classOf(entities);
  if (time) return <MarkedTime key={start} time={time} words={text} className={className} format={format} />;
  const has = (...types: string[]) => entities.some(({ type }) => types.includes(type));
  if (has("textEntityTypeMathematicalExpression")) {
    return <Latex key={start} className={className} source={text} />;
  }
  const isBlockCode = has("textEntityTypePre", "textEntityTypePreCode");
  if (has("textEntityTypeCode") || (isBlockCode && from.hasInlineBlocks)) {
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents: selecting and copying works from the keyboard
      <code
        key={start}
        dir="ltr"
        data-format={format}
        className={classNames(styles.inlineCode, className)}
        onClick={copyOnTap(text)}
      >
        {text}
      </code>
    );
  }
  const isApart = standsApart(segment, text);
  const look = {
    dir: isApart ? linkDirection(text) : undefined,
    className: classNames(className, isApart && styles.apart),
  };
  const target = targetOfText(from.text, entities);
  if (target) {
    return (
      <TextLink key={start} format={format} target={target} onCommand={from.onCommand} {...look}>
        {text}
      </TextLink>
    );
  }
  return (
    <span key={start} data-format={format} {...look}>
      {isBlockCode ? text : renderLinks(from, text, start)}
    </span>
  );
}

/**
 * Addresses, numbers, names and tags stand for themselves in their line. What formatting has cut up goes on as one, and
 * linked words in Hebrew or the like go on in their sentence.
 */
function standsApart({ start, entities }: TextSegment, text: string): boolean {
  const link = entities.find(({ type }) => classes[type] === styles.link);
  const isWhole = link?.offset === start && link.length === text.length;
  return isWhole && !(rightToLeft.test(text) && /TextUrl|MentionName/.test(link.type));
}

function renderLinks({ links }: RenderedText, text: string, start: number): ReactNode {
  const parts = splitLinks(text, links);
  if (parts.length === 1 && parts[0] === text) return text;
  let at = start;
  return parts.map((part) => {
    const key = at;
    if (typeof part === "string") {
      at += part.length;
      return part;
    }
    at += part.text.length;
    return (
      <TextLink
        key={key}
        dir={linkDirection(part.text)}
        className={classNames(styles.link, styles.apart, !part.text.startsWith("@") && styles.underline)}
        target={part}
      >
        {part.text}
      </TextLink>
    );
  });
}

interface SpoilerProps {
  className: string;
  format: string | undefined;
  isEmoji: boolean;
  onReveal: () => void;
  children: string;
}

function Spoiler({ className, format, isEmoji, onReveal, children }: SpoilerProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button can't break across lines
    <span
      role="button"
      tabIndex={0}
      aria-label="•••"
      data-format={format}
      className={classNames(className, styles.spoiler)}
      onClick={(event) => {
        event.stopPropagation();
        onReveal();
      }}
      onKeyDown={(event) => event.key === "Enter" && onReveal()}
    >
      {isEmoji ? <span className={styles.emoji} /> : children}
    </span>
  );
}

const classes: Readonly<Record<string, string | undefined>> = {
  textEntityTypeBold: styles.bold,
  textEntityTypeItalic: styles.italic,
  textEntityTypeUnderline: styles.underline,
  textEntityTypeStrikethrough: styles.strikethrough,
  textEntityTypeCode: styles.code,
  textEntityTypePre: styles.code,
  textEntityTypePreCode: styles.code,
  textEntityTypeTextUrl: styles.link,
  textEntityTypeUrl: styles.link,
  textEntityTypeMention: styles.link,
  textEntityTypeMentionName: styles.link,
  textEntityTypeHashtag: styles.link,
  textEntityTypeCashtag: styles.link,
  textEntityTypeBotCommand: styles.link,
  textEntityTypeEmailAddress: styles.link,
  textEntityTypePhoneNumber: styles.link,
  textEntityTypeBankCardNumber: styles.link,
  textEntityTypeMediaTimestamp: styles.timestamp,
  textEntityTypeDateTime: styles.dateTime,
  textEntityTypeMarked: styles.marked,
  textEntityTypeSubscript: styles.subscript,
  textEntityTypeSuperscript: styles.superscript,
};

function classOf(entities: readonly MessageTextEntity[]): string {
  return [...new Set(entities.map(({ type }) => classes[type]))].filter(Boolean).join(" ");
}
