import type { CSSProperties } from "react";

/** Of Chinese, Japanese and Korean, which are as wide as high. */
const wideLetters = /[\u1100-\u115f\u2e80-\ua4cf\uac00-\ud7a3\uf900-\ufaff\uff01-\uff60]/g;

/** The style of a field or text that tells how long its hint is: `theme.css` draws a long one smaller. */
export function hintRoom(hint = ""): CSSProperties {
  const letters = hint.length + (hint.match(wideLetters)?.length ?? 0);
  return { "--letters": Math.max(1, letters) } as CSSProperties;
}
