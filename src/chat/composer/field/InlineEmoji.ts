import { WidgetType } from "@codemirror/view";
import { ValueNotifier } from "../../../base/ValueNotifier.ts";
import type { CustomEmoji } from "../text/CustomEmojiCodes.ts";

interface DrawnEmoji {
  readonly key: string;
  readonly emoji: CustomEmoji;
}

/** The places in a text field where custom emoji are to be drawn. */
export class InlineEmoji extends ValueNotifier<ReadonlyMap<HTMLElement, DrawnEmoji>> {
  private nextKey = 1;

  constructor() {
    super(new Map());
  }

  widget(emoji: CustomEmoji): WidgetType {
    return new EmojiWidget(emoji, this);
  }

  add(place: HTMLElement, emoji: CustomEmoji): void {
    this.value = new Map(this.value).set(place, { key: String(this.nextKey++), emoji });
  }

  remove(place: HTMLElement): void {
    const rest = new Map(this.value);
    rest.delete(place);
    this.value = rest;
  }
}

class EmojiWidget extends WidgetType {
  constructor(
    private readonly emoji: CustomEmoji,
    private readonly places: InlineEmoji,
  ) {
    super();
  }

  override eq(other: EmojiWidget): boolean {
    return other.emoji.id === this.emoji.id;
  }

  override toDOM(): HTMLElement {
    const place = document.createElement("span");
    this.places.add(place, this.emoji);
    return place;
  }

  override destroy(place: HTMLElement): void {
    this.places.remove(place);
  }
}
