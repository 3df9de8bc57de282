import type { ServerMessage } from "../world/ServerMessage.ts";
import { messagesIn, type Place } from "./Place.ts";

interface Word {
  readonly place: Place;
  /** When it was sent, among all. */
  turn: number;
  state: "in the field" | "sent" | "deleted" | "unclear";
  /** Texts overtake what has to be uploaded, and what waits for its date. */
  isText: boolean;
}

/** Messages without words of their own. */
type Others = "echoes" | "files";

type Device = "laptop" | "phone";

/** What the program has of what Telegram lacks. */
export interface ShownWords {
  /** In fields, or as not sent. */
  readonly words: ReadonlySet<string>;
  /** The latter alone. */
  readonly failed: ReadonlySet<string>;
  readonly failedEchoes: ReadonlyMap<Place, number>;
}

/** What people say again and again. */
export const echo = "ok";

export const wordsIn = (text: string): string[] => text.match(/m\d+\./g) ?? [];

/** What somebody wrote, each word only once, and what Telegram should have of it. */
export class WrittenWords {
  private readonly all = new Map<string, Word>();
  private readonly others = { files: new Map<Place, number>(), echoes: new Map<Place, number>() };
  private readonly forwards: { readonly word: string; readonly place: Place }[] = [];
  private readonly editedOn = new Map<string, Device>();
  private turns = 0;
  /** What was sent up to then has arrived, and the program knows it. */
  private settledTurn = 0;

  typed(word: string, place: Place): void {
    this.all.set(word, { place, turn: 0, state: "in the field", isText: true });
  }

  sent(words: readonly string[], { isText = true, state = "sent" as Word["state"] } = {}): void {
    this.turns += 1;
    for (const word of words) {
      const known = this.all.get(word);
      if (known?.state === "in the field") Object.assign(known, { state, isText, turn: this.turns });
    }
  }

  deleted(words: readonly string[]): void {
    for (const word of words) {
      const known = this.all.get(word);
      if (known) known.state = "deleted";
    }
  }

  forwarded(word: string, place: Place): void {
    this.forwards.push({ word, place });
  }

  sentOthers(kind: Others, place: Place, count: number): void {
    this.others[kind].set(place, (this.others[kind].get(place) ?? 0) + count);
  }

  settled(): void {
    this.settledTurn = this.turns;
  }

  /**
   * Whether the message that begins with this word is edited on this device. Who edits the same one on two has to look at
   * both.
   */
  edits(word: string, device: Device): boolean {
    const known = this.editedOn.get(word) ?? device;
    this.editedOn.set(word, known);
    return known === device;
  }

  isOwn = (word: string): boolean => this.all.has(word);
  isText = (word: string): boolean => this.all.get(word)?.isText === true;
  isForwarded = (word: string): boolean => this.forwards.some((one) => one.word === word);

  isSettled(words: readonly string[]): boolean {
    return words.every((word) => {
      const { turn = Number.POSITIVE_INFINITY, state } = this.all.get(word) ?? {};
      return state === "sent" && turn <= this.settledTurn;
    });
  }

  faults(places: readonly Place[], shown?: ShownWords): string[] {
    const found: string[] = [];
    const where = new Map<string, Place[]>();
    for (const place of places) {
      const { chat } = place;
      const own = ownMessagesIn(place);
      const later = [...(chat.predecessor?.scheduled ?? []), ...chat.scheduled];
      const scheduled = later.filter((one) => !place.thread || chat.topicOf(one) === place.thread);
      for (const word of [...own, ...scheduled].flatMap(({ text }) => wordsIn(text)))
        where.set(word, [...(where.get(word) ?? []), place]);
      found.push(...this.orderFaults(place, own));
      const copies = allMessagesIn(place)
        .filter(({ from, forwarded }) => from === chat.me && forwarded)
        .flatMap(({ text }) => wordsIn(text));
      const expected = this.forwards.flatMap((one) =>
        one.place === place && !shown?.failed.has(one.word) ? one.word : [],
      );
      if (copies.sort().join() !== expected.sort().join())
        found.push(`Forwarded to ${place.name}: ${copies.join(" ")} instead of ${expected.join(" ")}`);
      for (const kind of ["files", "echoes"] as const) {
        const sent = this.others[kind].get(place) ?? 0;
        const failed = kind === "echoes" ? (shown?.failedEchoes.get(place) ?? 0) : 0;
        const there = countOthers(kind, own) + failed;
        if (there !== sent) found.push(`${there} ${kind} in ${place.name} instead of ${sent}`);
      }
    }
    for (const [word, { place, state }] of this.all) {
      const there = where.get(word) ?? [];
      const names = there.map(({ name }) => name).join(" and ");
      if (there.some((one) => one !== place)) found.push(`${word} is in ${names}, not in ${place.name}`);
      else if (there.length > 1) found.push(`${word} is ${there.length} times in ${names}`);
      else if (there.length > 0 && state === "deleted") found.push(`${word} is still in ${names}`);
      else if (there.length > 0 && state === "in the field") found.push(`${word} was never sent to ${names}`);
      else if (there.length > 0 && shown?.failed.has(word))
        found.push(`${word} has arrived in ${names}, and stands there as not sent`);
      else if (there.length === 0 && state !== "deleted" && !shown?.words.has(word))
        found.push(`${word}, ${state}, is missing in ${place.name}`);
    }
    return found;
  }

  haveArrived(kind: Others, place: Place): boolean {
    return countOthers(kind, ownMessagesIn(place)) === (this.others[kind].get(place) ?? 0);
  }

  private orderFaults(place: Place, own: readonly ServerMessage[]): string[] {
    const texts = own.flatMap(({ text }) => {
      const [first = ""] = wordsIn(text);
      const word = this.all.get(first);
      return word?.isText ? [{ first, turn: word.turn }] : [];
    });
    return texts.flatMap(({ first, turn }, index) => {
      const before = texts[index - 1];
      return before && before.turn > turn ? [`${before.first} stands before ${first} in ${place.name}`] : [];
    });
  }
}

/** Also what is in the group that this one was before. */
const allMessagesIn = (place: Place): ServerMessage[] => [
  ...(place.chat.predecessor?.messages ?? []),
  ...messagesIn(place),
];

const ownMessagesIn = (place: Place): ServerMessage[] =>
  allMessagesIn(place).filter(({ from, forwarded }) => from === place.chat.me && !forwarded);

const countOthers = (kind: Others, own: readonly ServerMessage[]): number =>
  own.filter(({ media, text }) => (kind === "files" ? media : text.split(" ").includes(echo))).length;
