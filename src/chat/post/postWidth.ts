/** A post's card is no wider than this, in layout pixels. */
const widestPost = 640;

/** The room within a post, in a row of this width. */
export function postWidth(rowWidth: number): number {
  const card = Math.min(rowWidth - 24, widestPost);
  return Math.max(120, card - 29);
}
