import type { Argb } from "./argb.ts";
import { readable } from "./contrast.ts";
import { white } from "./grounds.ts";

const avatarPalette: readonly Argb[] = [
  0xff007aff, 0xff34c759, 0xffff9500, 0xffff2d55, 0xffaf52de, 0xff5ac8fa, 0xffffcc00, 0xff5856d6,
].map((color) => readable(color, white));

/**
 * Colours that don't depend on light and dark, for code that a style sheet doesn't reach; style sheets use
 * `--brand`, `--bubble-outgoing`, `--brand-gradient`, `--unread-badge`, `--tag-red` and `--online-dot`.
 */
export const AppTheme = {
  brand: 0xff007aff as Argb,
  avatarPalette,
  unreadBadge: 0xffff3b30 as Argb,

  applyBrand(color: Argb): void {
    AppTheme.brand = color;
  },

  /** The fill behind the initials of a chat without a photo. */
  avatarColor(text: string): Argb {
    const sum = Array.from(text).reduce((total, letter) => total + letter.codePointAt(0)!, 0);
    return avatarPalette[sum % avatarPalette.length]!;
  },
};
