const firstCode = 0xe000;
const lastCode = 0xf8ff;

export interface CustomEmoji {
  readonly id: bigint;
  /** The ordinary emoji that stands for it where it can't be shown. */
  readonly fallback: string;
}

/** Custom emoji stand in the text as one private character each, which mean something only beside this. */
export class CustomEmojiCodes {
  private readonly emojiByCode = new Map<number, CustomEmoji>();
  private readonly codeById = new Map<bigint, number>();
  private next = firstCode;

  get isEmpty(): boolean {
    return this.emojiByCode.size === 0;
  }

  /** The emoji that a code unit stands for. */
  at(text: string, position: number): CustomEmoji | undefined {
    const code = text.charCodeAt(position);
    return code >= firstCode && code <= lastCode ? this.emojiByCode.get(code) : undefined;
  }

  /**
   * The character for an emoji. Characters that the text uses for something else are left out. When all
   * are taken the emoji can only be written as its ordinary one.
   */
  characterFor(id: bigint, fallback: string, text: string): string {
    const known = this.codeById.get(id);
    if (known !== undefined) return String.fromCharCode(known);
    while (this.next <= lastCode && text.includes(String.fromCharCode(this.next))) this.next += 1;
    const emoji = { id, fallback: fallback || "🙂" };
    if (this.next > lastCode) return emoji.fallback;
    const code = this.next++;
    this.emojiByCode.set(code, emoji);
    this.codeById.set(id, code);
    return String.fromCharCode(code);
  }
}
