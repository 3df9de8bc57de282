import katex from "katex";
import "katex/dist/katex.min.css";

/** The markup of a TeX formula; none when it isn't valid. */
export function drawFormula(source: string, isDisplay: boolean): string | undefined {
  try {
    return katex.renderToString(source, {
      displayMode: isDisplay,
      throwOnError: true,
      strict: "ignore",
      trust: false,
      // A stranger's formula may not grow without end.
      maxSize: 20,
      maxExpand: 300,
    });
  } catch {
    return undefined;
  }
}
