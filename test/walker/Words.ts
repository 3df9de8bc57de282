import type { Form, KeptText, WritingPlace } from "./inPage.ts";

interface Word {
  readonly slot: number;
  /** More than one when the chat changed in the very moment of writing. */
  readonly chats: readonly string[];
  readonly isEdit: boolean;
  /** The user deleted it, or gave up the edit that it was in. */
  mayBeGone: boolean;
  /** It was in a form that the user closed without sending it. */
  isUnwanted?: boolean;
  /** It may name a new group: the simulated Telegram forgets those with the page. */
  readonly isFleeting?: boolean;
  /**
   * It was written before the page was loaded anew: chats that began in that page are forgotten too. One that was open
   * is shown again, by its name, and takes what is written there.
   */
  isOld?: boolean;
  /** The user saved its message, or edited it: both versions may be there. */
  mayRepeat: boolean;
  /** All words of the same form: its message may show only some of them. */
  readonly form?: readonly string[];
  /** Where the user forwarded it to: the texts of the rows that were tapped. */
  readonly copies: { readonly target: string; readonly isTold: boolean }[];
}

/** It has no words by which it could be found again. */
interface SentThing {
  /** A part of its type's name. */
  readonly kind: "VoiceNote" | "Location" | "(Photo|Video|Document)";
  readonly slot: number;
  readonly chat: string;
}

const pattern = /w\d+q/g;

/** Everything that was written: each word only once, so that it can be found again. */
export class Words {
  private readonly all = new Map<string, Word>();
  private last = 0;
  /** What was sent without words, since something of that kind may have been deleted. */
  private sent: readonly SentThing[] = [];

  next(): string {
    this.last += 1;
    return `w${this.last}q`;
  }

  /** The word is in the field now; the places are those just before and after. */
  wrote(word: string, before: WritingPlace, after: WritingPlace | null): void {
    const both = [before.chat, after?.chat ?? before.chat];
    const chats = both.includes("") ? [] : both;
    const isEdit = before.isEdit || after?.isEdit === true;
    // The field may have gone in that very moment, as in a channel where only others write.
    const mayBeGone = after === null;
    this.all.set(word, { slot: before.slot, chats, isEdit, mayBeGone, mayRepeat: isEdit, copies: [] });
  }

  sentThings(kind: SentThing["kind"], { slot, chat }: Pick<SentThing, "slot" | "chat">, count = 1): void {
    this.sent = [...this.sent, ...Array.from({ length: count }, () => ({ kind, slot, chat }))];
  }

  /** The word is in the field below a thread, which may be in another chat than what it answers. */
  answered(word: string, slot: number): void {
    this.all.set(word, { slot, chats: [], isEdit: false, mayBeGone: false, mayRepeat: false, copies: [] });
  }

  /** The words were in a form for this chat. Whether it took them isn't always known. */
  filledIn(words: readonly string[], { slot, chat }: Form, end: "sent" | "unknown" | "cancelled"): void {
    for (const word of words)
      this.all.set(word, {
        slot,
        chats: chat ? [chat] : [],
        isEdit: false,
        mayBeGone: end !== "sent",
        isUnwanted: end === "cancelled",
        isFleeting: chat === "",
        form: words,
        mayRepeat: false,
        copies: [],
      });
  }

  /** The page was loaded anew, with a new world around what the user wrote. */
  reloaded(): void {
    for (const word of this.all.values()) {
      if (word.isFleeting || word.isEdit) word.mayBeGone = true;
      word.isOld = true;
    }
  }

  /** From the field. */
  erased(text: string): void {
    for (const word of this.in(text)) word.mayBeGone = true;
  }

  deleted(text: string): void {
    this.erased(text);
    // It may have been one of these, or the first of an album.
    this.sent = [];
  }

  repeated(text: string): void {
    for (const word of this.in(text)) word.mayRepeat = true;
  }

  /** The program may have said that it is done. */
  forwarded(text: string, target: string, isTold: boolean): void {
    for (const word of this.in(text)) word.copies.push({ target, isTold });
  }

  /** The user gave up what was being edited. */
  gaveUpEdit(text: string): void {
    for (const word of this.in(text)) if (word.isEdit) word.mayBeGone = true;
  }

  /** What is wrong with what Telegram has. */
  faults(kept: readonly KeptText[]): string[] {
    const faults = [...this.lostThings(kept), ...doubledFiles(kept)];
    const places = new Map<string, KeptText[]>();
    for (const text of kept) {
      const words = text.text.match(pattern);
      if (!words && text.state === "underWay") faults.push(`Still under way to ${text.chat}: ${text.text}`);
      for (const word of words ?? []) places.set(word, [...(places.get(word) ?? []), text]);
    }
    for (const [word, { slot, chats, mayBeGone, mayRepeat, copies, isUnwanted, isOld }] of this.all) {
      const everywhere = places.get(word) ?? [];
      const { rest: found, missing } = withoutCopies(everywhere, copies, kept);
      const where = everywhere
        .map(({ state, topic, chat, slot, id }) => `${state} in ${topic ?? chat} (account ${slot}, ${id})`)
        .join(", ");
      const wanted = `${word}, written in ${chats[0] ?? "a new chat"} (account ${slot})`;
      const isForgotten =
        chats.length > 0 &&
        (isOld || chats.some((chat) => this.in(chat).some((name) => name.isOld))) &&
        !kept.some((text) => isAt(text, slot, chats));
      if (found.length === 0 && !mayBeGone && !isForgotten) faults.push(`${wanted}, is lost`);
      else if (everywhere.some(({ state }) => state === "underWay"))
        faults.push(`${wanted}, is still under way`);
      else if (isUnwanted && found.length > 0) faults.push(`${wanted} and cancelled, is there: ${where}`);
      else if (mayRepeat) continue;
      else if (missing.length > 0 && !mayBeGone)
        faults.push(`${wanted}, was forwarded to ${missing} and isn't there, but: ${where}`);
      else if (found.length > 1) faults.push(`${wanted}, is there ${found.length} times: ${where}`);
      else if (found.some((text) => !isAt(text, slot, chats.length > 0 ? chats : [text.chat])))
        faults.push(`${wanted}, is in the wrong place: ${where}`);
    }
    return faults;
  }

  private lostThings(kept: readonly KeptText[]): string[] {
    const places = new Map(this.sent.map((thing) => [JSON.stringify(thing), thing]));
    return [...places].flatMap(([key, { kind, slot, chat }]) => {
      const sent = this.sent.filter((thing) => JSON.stringify(thing) === key).length;
      const mark = new RegExp(`essage${kind}"?$|"inputMessage${kind}"`, "g");
      const there = kept.filter((text) => !text.isForward && isAt(text, slot, [chat]));
      const here = there.flatMap(({ content, text }) => (content ?? text).match(mark) ?? []).length;
      // A chat that began in an old page is forgotten with all that was in it.
      const isLost = there.length > 0 && here < sent;
      return isLost
        ? [`Of ${sent} messages with ${kind} in ${chat} (account ${slot}), ${here} are there`]
        : [];
    });
  }

  private in(text: string): Word[] {
    const shown = text.match(pattern) ?? [];
    const words = new Set(shown.flatMap((word) => this.all.get(word)?.form ?? word));
    return [...words].flatMap((word) => this.all.get(word) ?? []);
  }
}

function doubledFiles(kept: readonly KeptText[]): string[] {
  const seen = new Set<string>();
  return kept.flatMap(({ slot, chat, file, isForward }) => {
    if (!file || isForward) return [];
    const place = `${file} in ${chat} (account ${slot})`;
    if (seen.has(place)) return [`There is more than one ${place}`];
    seen.add(place);
    return [];
  });
}

/** What is left when every copy was found that the user made, and where one should be that wasn't. */
function withoutCopies(everywhere: readonly KeptText[], copies: Word["copies"], kept: readonly KeptText[]) {
  const rest = [...everywhere];
  const missing: string[] = [];
  for (const { target, isTold } of copies) {
    const isThere = ({ chat }: KeptText) => target.includes(chat);
    const copy = rest.find((text) => text.isForward && isThere(text)) ?? rest.findLast(isThere);
    if (copy) rest.splice(rest.indexOf(copy), 1);
    else if (isTold && kept.some(isThere)) missing.push(target);
  }
  return { rest, missing };
}

/** In a forum, what is written is in a topic; its page may bear the name of either. */
function isAt({ slot, chat, topic = "" }: KeptText, wanted: number, chats: readonly string[]): boolean {
  return slot === wanted && (chats.includes(chat) || chats.includes(topic));
}
