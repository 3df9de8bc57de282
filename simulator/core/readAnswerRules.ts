import type { AnswerRule, AnswerRules } from "../AnswerRules.ts";
import { isFunction } from "./schema.ts";

const number = "\\d+(?:\\.\\d+)?";
const rulePattern = new RegExp(
  `^(?:(?<name>[a-z]\\w*)(?: |$))?(?:(?<from>${number})(?:-(?<to>${number}))?(?<unit>ms|s)(?: |$))?(?:(?<share>${number})%(?: |$))?(?<error>.*)$`,
  "i",
);

/**
 * Reads rules as one types them: "0-2s; sendMessage 20%; getChatHistory 429 Too Many Requests: retry after 5; seed 7".
 * Each has a request's name (none for all others), a time, a share that is refused and the words of refusal, as far as
 * they are given.
 */
export function readAnswerRules(text: string): AnswerRules {
  const rules: Record<string, AnswerRule | number> = {};
  for (const part of text.split(";").map((rule) => rule.trim())) {
    const { name = "*", from, to, unit, share, error } = rulePattern.exec(part)?.groups ?? {};
    if (name === "seed") rules.seed = Number(error);
    else if (name !== "*" && !isFunction(name)) throw new Error(`TDLib has no request "${name}"`);
    else {
      const milliseconds = (time: string) => Number(time) * (unit === "s" ? 1000 : 1);
      const known = rules[name] as AnswerRule | undefined;
      rules[name] = {
        takes: from ? [milliseconds(from), milliseconds(to ?? from)] : known?.takes,
        refused: share ? Number(share) / 100 : error ? 1 : known?.refused,
        error: error || known?.error,
      };
    }
  }
  return rules as AnswerRules;
}
