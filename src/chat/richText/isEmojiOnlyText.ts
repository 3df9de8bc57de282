const parts = String.raw`\u200D\u20E3\uFE0E\uFE0F\u{1F3FB}-\u{1F3FF}`;
const emoji = String.raw`\xA9\xAE\u203C\u2049\u2122\u2139\u3030\u303D\u3297\u3299\u2194-\u21AA\u2300-\u23FF\u2600-\u27BF\u2934\u2935\u{1F000}-\u{1FAFF}`;
const onlyEmoji = new RegExp(`^[${parts}${emoji}0-9#*]+$`, "u");
/** One that isn't a keycap. */
const bareDigit = /[0-9#*](?!\uFE0F?\u20E3)/;

const characters = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** Letters that one emoji may have: a family of four, each with a skin tone, has 19. */
const longestEmoji = 50;

/** Two or more emoji and nothing else: they are drawn large. */
export function isEmojiOnlyText(text: string): boolean {
  const dense = text.replace(/\s+/g, "");
  // Tells nearly every text apart without cutting it into characters.
  if (!onlyEmoji.test(dense) || bareDigit.test(dense)) return false;
  const [first] = characters.segment(dense.slice(0, longestEmoji));
  return first!.segment.length < dense.length;
}
