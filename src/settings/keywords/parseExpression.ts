import { RE2JS } from "re2js";

/**
 * Expressions may come from the web, so they run on an engine whose time grows only with the lengths of
 * text and expression. What it can't do (looking ahead, referring back) makes a rule a plain keyword.
 */
const largestProgram = 500;
const longestText = 4096;

export type Expression = (text: string) => boolean;

/** "re:" or "regex:" before an expression, or slashes around it and flags behind; null for a keyword. */
export function parseExpression(rule: string): Expression | null {
  const prefixed = /^re(?:gex)?:([\s\S]*)$/.exec(rule);
  const slashed = /^\/([\s\S]*)\/([^/]*)$/.exec(rule);
  const source = prefixed?.[1]?.trim() || slashed?.[1];
  if (!source) return null;
  const ignoresCase = !slashed || (slashed[2] ?? "").includes("i");
  // Made when first asked: a downloaded list may hold thousands.
  let expression: RE2JS | null | undefined;
  return (text) => {
    if (expression === undefined) expression = compile(source, ignoresCase);
    return expression?.test(text.slice(0, longestText)) ?? text.toLowerCase().includes(rule.toLowerCase());
  };
}

function compile(source: string, ignoresCase: boolean): RE2JS | null {
  try {
    const flags = RE2JS.LOOKBEHINDS | (ignoresCase ? RE2JS.CASE_INSENSITIVE : 0);
    const expression = RE2JS.compile(RE2JS.translateRegExp(withAllSpaces(source)), flags);
    return expression.programSize() <= largestProgram ? expression : null;
  } catch {
    return null;
  }
}

/** The engine knows only ASCII white space, and unwanted messages are fond of the other kinds. */
const spaces =
  "\\t\\n\\v\\f\\r \\x{a0}\\x{1680}\\x{2000}-\\x{200a}\\x{2028}\\x{2029}\\x{202f}\\x{205f}\\x{3000}\\x{feff}";

function withAllSpaces(source: string): string {
  let isInSet = false;
  return source.replace(/\\[\s\S]|[[\]]/g, (part) => {
    if (part === "[") isInSet = true;
    if (part === "]") isInSet = false;
    if (part === "\\s") return isInSet ? spaces : `[${spaces}]`;
    return part === "\\S" && !isInSet ? `[^${spaces}]` : part;
  });
}
