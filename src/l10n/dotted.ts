import { rightToLeft } from "../base/rightToLeft.ts";

/** Those parts that there are, side by side. None turns another one around, whatever the script. */
export function dotted(...parts: readonly (string | false | undefined)[]): string {
  const there = parts.flatMap((part) => part || []);
  const isMixed = there.length > 1 && there.some((part) => rightToLeft.test(part));
  return (isMixed ? there.map((part) => `\u2068${part}\u2069`) : there).join(" · ");
}
