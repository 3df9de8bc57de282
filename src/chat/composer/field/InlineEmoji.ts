import { WidgetType } from "@codemirror/view";
import { ValueNotifier } from "../../../base/ValueNotifier.ts";
import type { CustomEmoji } from "../text/CustomEmojiCodes.ts";

interface DrawnEmoji {
  readonly key: string;
  readonly emoji: CustomEmoji;
}

/** The slots in a text field where custom emoji are to be drawn. */
export class InlineEmoji extends ValueNotifier<ReadonlyMap<HTMLElement, DrawnEmoji>> {
  private nextKey = 1;

  constructor() {
    super(new Map());
  }

  widget(emoji: CustomEmoji): WidgetType {
    return new EmojiWidget(emoji, this);
  }

  add(slot: HTMLElement, emoji: CustomEmoji): void {
    this.value = new Map(this.value).set(slot, { key: String(this.nextKey++), emoji });
  }

  remove(slot: HTMLElement): void {
    const rest = new Map(this.value);
    rest.delete(slot);
    this.value = rest;
  }
}

class EmojiWidget extends WidgetType {
  constructor(
    private readonly emoji: CustomEmoji,
    private readonly slots: InlineEmoji,
  ) {
    super();
  }

  override eq(other: EmojiWidget): boolean {
    return other.emoji.id === this.emoji.id;
  }

  override toDOM(): HTMLElement {
    const slot = document.createElement("span");
    this.slots.add(slot, this.emoji);
    return slot;
  }

  override destroy(slot: HTMLElement): void {
    this.slots.remove(slot);
  }
}
