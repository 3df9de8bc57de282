const freePx = 72;
const limitPx = 104;
const resistance = 0.34;
const replyPx = 48;
const flickPxPerSecond = 650;

/** Where a row stands after being pulled on by `delta`: to the left only, and with effort beyond a point. */
export function pulled(offset: number, delta: number): number {
  const wanted = offset + delta;
  if (wanted >= -freePx) return Math.min(0, wanted);
  return -Math.min((-wanted - freePx) * resistance + freePx, limitPx);
}

/** Whether letting go here, at this speed to the right, asks for a reply. */
export function isReply(offset: number, pxPerSecond: number): boolean {
  return offset < -replyPx || pxPerSecond < -flickPxPerSecond;
}

/** How much the reply glyph behind the row shows. */
export function glyphOpacity(offset: number): number {
  return Math.min(Math.max(-offset, 0) / 50, 1);
}
