import { type ComposerEntity, endOf, entity } from "./ComposerEntity.ts";

const characters = new Intl.Segmenter(undefined, { granularity: "grapheme" });
const emoji = /\p{RGI_Emoji}/v;
/** Everything that can continue an emoji (joiners, variation selectors, skin tones, tags) comes from here on. */
const firstContinuation = 0x200d;

/** What only emoji of several characters have: joiners, selectors, skin tones, flags' letters and tags. */
const partOfLongEmoji = /[\u200d\ufe0f\u20e3]|\ud83c[\udffb-\udfff\udde6-\uddff]|\udb40/g;

/** Finds the emoji that a position lies inside of: many are made of several characters. */
export class EmojiEdges {
  private segments: Intl.Segments | undefined;

  constructor(private readonly text: string) {}

  /** The position, or the start of the emoji around it. */
  startAt(position: number): number {
    return this.around(position)?.index ?? position;
  }

  /** The position, or the end of the emoji around it. */
  endAt(position: number): number {
    const found = this.around(position);
    return found ? found.index + found.segment.length : position;
  }

  /** Every emoji that is made of several characters. */
  longEmoji(): readonly { readonly start: number; readonly end: number }[] {
    const found: { start: number; end: number }[] = [];
    for (const { index } of this.text.matchAll(partOfLongEmoji)) {
      if (index < (found.at(-1)?.end ?? 0)) continue;
      this.segments ??= characters.segment(this.text);
      const { segment, index: start } = this.segments.containing(index)!;
      if (emoji.test(segment)) found.push({ start, end: start + segment.length });
    }
    return found;
  }

  private around(position: number): Intl.SegmentData | undefined {
    if (position <= 0 || !(this.text.charCodeAt(position) >= firstContinuation)) return undefined;
    this.segments ??= characters.segment(this.text);
    const found = this.segments.containing(position);
    return found && found.index < position && emoji.test(found.segment) ? found : undefined;
  }
}

/** Widens ranges that begin or end inside an emoji. */
export function aroundWholeEmoji(text: string, entities: readonly ComposerEntity[]): ComposerEntity[] {
  const edges = new EmojiEdges(text);
  return entities.map((one) => {
    const start = edges.startAt(one.offset);
    const end = edges.endAt(endOf(one));
    return start === one.offset && end === endOf(one) ? one : entity(start, end, one.type);
  });
}
