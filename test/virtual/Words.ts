import type * as td from "../../protocol/generated/td.ts";
import { textOfContent } from "../../simulator/text/textOfContent.ts";

/** Where somebody writes: a chat, or a topic of a forum. */
export interface Place {
  readonly title: string;
  readonly topic?: number;
  /** Whose chat it is: 1 for the program's second user. */
  readonly user?: number;
}

export const nameOf = ({ title, topic, user }: Place) =>
  [title, topic && `(${topic})`, user && "of the second user"].filter(Boolean).join(" ");

/** Something that somebody wrote, by which it is known everywhere. */
export interface Word {
  readonly text: string;
  readonly place: Place;
  readonly at: number;
  /** The message to which it was added. */
  readonly edited?: number;
  /** The message to which it was an answer, by the id that this had then. */
  answers?: number;
  /** How many things were sent before it; undefined until it is. */
  sent?: number;
  /** Whose name stood beside the field as it was sent, where there is a choice. */
  speaker?: number;
  /** What the user agreed to pay for it. */
  price?: number;
  /** It was typed on the phone. */
  readonly isFromPhone?: boolean;
  /** When the user took it back before Telegram had it: it must never arrive. */
  takenBackAt?: number;
  /** Somebody wrote on from it elsewhere: it may be there, too. */
  isRepeated?: boolean;
  /** It was thrown away, or lay in something that was. */
  mayBeGone: boolean;
  /** What was refused and sent again stands behind what was written after it. */
  isLate: boolean;
}

export const wordsIn = (text: string): readonly string[] => text.match(/\bw\d+\./g) ?? [];

/** What is written in a message of any kind. In a voice note it is what can be heard. */
export function textIn({ content }: td.message): string {
  if (content["@type"] === "messageVoiceNote") return atob(content.voice_note.waveform);
  if (content["@type"] === "messageChecklist") return content.list.title.text;
  return textOfContent(content);
}

interface Touch {
  readonly place: Place;
  readonly at: number;
  readonly isOnPhone: boolean;
}

const sameTimeMs = 10_000;

/** All words of a walk, and what must become of each. */
export class Words {
  private readonly all = new Map<string, Word>();
  private readonly touches: { readonly place: Place; readonly at: number; readonly isOnPhone: boolean }[] =
    [];

  [Symbol.iterator](): Iterator<Word> {
    return this.all.values();
  }

  get count(): number {
    return this.all.size;
  }

  add(place: Place, at: number, more: Partial<Word> = {}): Word {
    const text = `w${this.all.size + 1}.`;
    const word = { text, place, at, mayBeGone: false, isLate: false, ...more };
    this.all.set(text, word);
    return word;
  }

  in(text: string): readonly Word[] {
    return wordsIn(text).map((word) => this.all.get(word)!);
  }

  /** Somebody changes the text in a field, here or on the phone. */
  touch(place: Place, at: number, isOnPhone: boolean): void {
    this.touches.push({ place, at, isOnPhone });
  }

  isTouchedNow(place: Place, now: number): boolean {
    return this.touches.some((one) => one.place === place && one.at === now);
  }

  /** That happened on both at once since a word was written. Nobody can tell then which of them knew the other. */
  isContested(word: Word): boolean {
    const since = this.touches.filter(({ place, at }) => place === word.place && at >= word.at - sameTimeMs);
    const isAtOnce = (one: Touch) =>
      since.some(({ at, isOnPhone }) => isOnPhone !== one.isOnPhone && Math.abs(at - one.at) < sameTimeMs);
    return since.some(isAtOnce);
  }

  /** All that was sent with these, such as the names of files with their caption. */
  sentWith(text: string): readonly Word[] {
    const sendings = this.in(text).map(({ sent }) => sent);
    return [...this].filter(({ sent }) => sent && sendings.includes(sent));
  }

  /** Those that belong to a message. */
  of(text: string, messageId: number): readonly Word[] {
    return [...this.sentWith(text), ...[...this].filter(({ edited }) => edited === messageId)];
  }
}
