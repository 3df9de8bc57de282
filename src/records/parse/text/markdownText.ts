import type { MessageTextEntity } from "../../MessageTextEntity.ts";
import type { FormattedText } from "./FormattedText.ts";

interface Marker {
  readonly symbol: string;
  readonly entityType: string;
  readonly opening: RegExp;
  readonly closing: RegExp;
}

/** Of scripts that part their words: in the others emphasis stands between letters. */
const partedLetter = String.raw`[[\p{L}\p{N}]--[\p{scx=Han}\p{scx=Hira}\p{scx=Kana}\p{scx=Hang}\p{scx=Thai}]]`;

/** Stands at the edge of a word: "snake_case", "2*3*4", "2**3" and "C:\\*" mean what they say. */
function marker(symbol: string, entityType: string): Marker {
  const sign = symbol[0] === "*" ? String.raw`\*` : symbol[0];
  const mark = `${sign}{${symbol.length}}`;
  const letter = symbol.length === 1 ? String.raw`[\p{L}\p{N}]` : partedLetter;
  return {
    symbol,
    entityType,
    opening: new RegExp(String.raw`(?<!(?:${letter}|\\)${sign}{0,2})${mark}(?!\s|${sign}|$)`, "vy"),
    closing: new RegExp(String.raw`(?<=[^\s\\])${mark}(?!${letter})`, "vg"),
  };
}

/** By first character; the longer marker comes first, so that "**" isn't taken for two "*". */
const markers: Readonly<Record<string, readonly Marker[]>> = {
  "`": [
    { symbol: "```", entityType: "textEntityTypePre", opening: /```(?!\s*```)/y, closing: /```/g },
    marker("`", "textEntityTypeCode"),
  ],
  "~": [marker("~~", "textEntityTypeStrikethrough")],
  "*": [marker("**", "textEntityTypeBold"), marker("*", "textEntityTypeItalic")],
  _: [marker("__", "textEntityTypeUnderline"), marker("_", "textEntityTypeItalic")],
};

/** Those that people know from Python, C and PHP. Others stand beside what only code has: "self.__x__", "__add(". */
const programmersName = new RegExp(
  String.raw`(?<!\w)__(?:${[
    "builtins|class|construct|del|dict|dirname|doc|eq|file|filename|getattr|getitem|hash|init|iter|len|main|module",
    "name|post_init|proto|pycache|qualname|repr|setattr|setitem|slots|str|typename",
  ].join("|")})__(?!\w)|(?<=\.)__\w+?__(?!\w)|(?<!\w)__\w+?__(?=[([]|\.\w)`,
  "iy",
);

/** The first line of a code block may only name its language. */
const languageLine = /([\w#+.-]+)\n(?!\s*```)/y;

/** Reads simple markdown; absent when the text has none. Markers inside a marked part stay as they are. */
export function markdownText(text: string): FormattedText | undefined {
  const entities: MessageTextEntity[] = [];
  /** These have no partner further on either. */
  const unclosed = new Set<string>();
  let shown = "";
  let copiedTo = 0;
  const candidate = /[*_~`]/g;
  for (let match = candidate.exec(text); match; match = candidate.exec(text)) {
    const { index } = match;
    const name = matchAt(programmersName, text, index);
    if (name) {
      candidate.lastIndex = index + name[0].length;
      continue;
    }
    const marker = markers[match[0]]!.find(({ symbol }) => text.startsWith(symbol, index));
    if (!marker || unclosed.has(marker.symbol) || !matchAt(marker.opening, text, index)) continue;
    const { symbol, entityType: type, closing } = marker;
    const inside = index + symbol.length;
    const end = matchAt(closing, text, inside)?.index ?? -1;
    if (end < 0) {
      unclosed.add(symbol);
      continue;
    }
    shown += text.slice(copiedTo, index);
    const language = symbol === "```" ? matchAt(languageLine, text, inside)?.[1] : undefined;
    const start = language ? inside + language.length + 1 : inside;
    const kind = language ? { type: "textEntityTypePreCode", language } : { type };
    entities.push({ offset: shown.length, length: end - start, ...kind });
    shown += text.slice(start, end);
    copiedTo = end + symbol.length;
    candidate.lastIndex = copiedTo;
  }
  return entities.length > 0 ? { text: shown + text.slice(copiedTo), entities } : undefined;
}

function matchAt(expression: RegExp, text: string, index: number): RegExpExecArray | null {
  expression.lastIndex = index;
  return expression.exec(text);
}

export function containsPublicMention(text: string): boolean {
  return /(?<![\w@])@[A-Za-z0-9_]{4,32}/.test(text);
}
