import { chance, pick } from "../core/random.ts";

export interface Line {
  /** Who speaks: 0 for "A". */
  readonly speaker: number;
  readonly text: string;
  /** A picture, sticker or the like, as in "[photo:lake]". */
  readonly media?: readonly [kind: string, what: string];
  /** The earlier line of the exchange that this one answers. */
  readonly answers?: number;
  readonly reactions?: readonly (readonly [emoji: string, count: number])[];
}

/** Exchanges of a few lines each, and words that vary in them. */
export interface Talk {
  readonly exchanges: readonly (readonly Line[])[];
  readonly words: Readonly<Record<string, readonly string[]>>;
}

const linePattern = /^([A-F])(?:\^(\d))?: (?:\[(\w+):([^\]]*)\] ?)?(.*?)(?: ?\{([^{}\s]+ ?[^{}]*\d)\})?$/su;

function parseLine(source: string): Line {
  const match = linePattern.exec(source);
  if (!match) throw new Error(`Not a line of talk: ${source}`);
  const [, speaker = "A", answers, kind, what = "", text = "", reactions] = match;
  return {
    speaker: speaker.charCodeAt(0) - 65,
    text: text.replaceAll("\\n", "\n"),
    media: kind ? [kind, what] : undefined,
    answers: answers ? Number(answers) - 1 : undefined,
    reactions: reactions?.split(" ").map((part) => {
      const [, emoji = "", count = "1"] = /^(\D+?)(\d+)$/u.exec(part) ?? [];
      return [emoji, Number(count)] as const;
    }),
  };
}

/**
 * Reads talk from text: exchanges apart by an empty line, "A: …" for what the first speaker says,
 * "B^1: …" for an answer to the first line, "[photo:lake]" before a caption, "{👍3}" for reactions.
 * Lines like "place = the harbour | the old mill" give the words for {place}.
 */
export function parseTalk(source: string): Talk {
  const words: Record<string, readonly string[]> = {};
  const exchanges: Line[][] = [];
  for (const block of source.trim().split(/\n\s*\n/)) {
    const lines = block.split("\n").filter((line) => line.trim() !== "");
    const definitions = lines.map((line) => /^([\p{L}]+) = (.*)$/u.exec(line));
    if (definitions.every((definition) => definition !== null)) {
      for (const [, name = "", values = ""] of definitions as RegExpExecArray[]) {
        words[name] = values.split("|").map((value) => value.trim());
      }
    } else exchanges.push(lines.map((line) => parseLine(line.trim())));
  }
  return { exchanges, words };
}

export const joinTalks = (a: Talk, b: Talk): Talk => ({
  exchanges: [...a.exchanges, ...b.exchanges],
  words: { ...b.words, ...a.words },
});

interface Spoken {
  readonly line: Line;
  readonly text: string;
  /** Counts the exchanges from the beginning of the chat. */
  readonly exchange: number;
  /** The place of the line in its exchange. */
  readonly position: number;
}

/**
 * An endless conversation out of a talk: all exchanges in a new order each round, other words each
 * time. Any line is found without making those before it.
 */
export class Conversation {
  private readonly roundLength: number;
  private readonly rounds = new Map<number, { order: number[]; starts: number[] }>();

  constructor(
    private readonly talk: Talk,
    private readonly seed: number,
  ) {
    this.roundLength = talk.exchanges.reduce((sum, lines) => sum + lines.length, 0);
  }

  at(index: number): Spoken {
    const round = Math.floor(index / this.roundLength);
    const { order, starts } = this.round(round);
    const rest = index % this.roundLength;
    let at = 0;
    let high = starts.length - 1;
    while (at < high) {
      const middle = (at + high + 1) >> 1;
      if ((starts[middle] as number) <= rest) at = middle;
      else high = middle - 1;
    }
    const position = rest - (starts[at] as number);
    const line = this.talk.exchanges[order[at] as number]?.[position] as Line;
    const exchange = round * order.length + at;
    return { line, position, exchange, text: this.fill(line.text, exchange) };
  }

  private fill(text: string, exchange: number): string {
    return text.replace(/\{([\p{L}]+)\}/gu, (whole, name: string) => {
      const choices = this.talk.words[name];
      return choices ? pick(choices, this.seed, exchange, name.length + name.charCodeAt(0)) : whole;
    });
  }

  private round(round: number) {
    let found = this.rounds.get(round);
    if (!found) {
      const order = this.talk.exchanges
        .map((_, index) => ({ index, key: chance(this.seed, round, index + 100) }))
        .sort((a, b) => a.key - b.key)
        .map(({ index }) => index);
      const starts: number[] = [];
      let sum = 0;
      for (const index of order) {
        starts.push(sum);
        sum += this.talk.exchanges[index]?.length ?? 0;
      }
      found = { order, starts };
      if (this.rounds.size > 50) this.rounds.clear();
      this.rounds.set(round, found);
    }
    return found;
  }
}
