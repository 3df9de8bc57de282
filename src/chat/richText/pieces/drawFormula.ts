import katex from "katex";
import "katex/dist/katex.min.css";
import { longestFormula } from "./longestFormula.ts";

/** With words of its own, a formula of some hundred letters grows to millions. */
const definition = /\\(?:[egx]?def|let|futurelet|global|long|(?:re)?newcommand|providecommand)(?![a-z])/i;

/** Letters of the markup that a page takes in at once. */
const longestMarkup = 60_000;

/** The markup of a TeX formula; none when it isn't valid. */
export function drawFormula(source: string, isDisplay: boolean): string | undefined {
  if (source.length > longestFormula || definition.test(source)) return undefined;
  try {
    const markup = katex.renderToString(source, {
      displayMode: isDisplay,
      throwOnError: true,
      strict: "ignore",
      trust: false,
      maxSize: 20,
      maxExpand: 300,
    });
    return markup.length <= longestMarkup ? markup : undefined;
  } catch {
    return undefined;
  }
}
