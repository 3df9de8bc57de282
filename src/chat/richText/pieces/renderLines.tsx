import type { ReactNode } from "react";
import { rightToLeft } from "../../../base/rightToLeft.ts";
import styles from "../../../theme/text.module.css";
import { type RenderedText, renderText } from "./renderText.tsx";

/**
 * The same as `renderText`, with each line running in its own direction. `unicode-bidi: plaintext` promises that,
 * but Chromium garbles a line from left to right that follows one from right to left.
 */
export function renderLines(from: RenderedText, start: number, end: number, corner?: ReactNode): ReactNode {
  const text = from.text.slice(start, end);
  if (!text.includes("\n") || !rightToLeft.test(text)) {
    return (
      <>
        {renderText(from, start, end)}
        {corner}
      </>
    );
  }
  const lines = text.replace(/\n$/, "").split("\n");
  let next = start;
  return lines.map((line, index) => {
    const at = next;
    next += line.length + 1;
    return (
      <div key={at} dir="auto" className={styles.toRead}>
        {line === "" ? <br /> : renderText(from, at, at + line.length)}
        {index === lines.length - 1 && corner}
      </div>
    );
  });
}
