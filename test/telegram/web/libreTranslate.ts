import { translated } from "./translated.ts";
import type { WebService } from "./Web.ts";

const others = "ar de en es fr hi id it ja ko ms pt ru sv th tr uk vi".split(" ");
const mostCharacters = 2000;

interface Question {
  readonly q?: string;
  readonly source?: string;
  readonly target?: string;
  readonly format?: string;
  readonly api_key?: string;
}

/** A server that wants a key. What it calls Chinese depends on its version. */
export const libreTranslateOf =
  (chinese: readonly string[], key?: string): WebService =>
  ({ method, path, body }) => {
    const languages = [...others, ...chinese];
    if (method === "GET" && path === "/languages")
      return { body: languages.map((code) => ({ code, name: code, targets: languages })) };
    if (method !== "POST" || path !== "/translate") return { status: 404 };
    const { q, source, target, format = "text", api_key } = JSON.parse(body) as Question;
    const refuse = (status: number, error: string) => ({ status, body: { error } });
    if (key !== undefined && api_key !== key) return refuse(403, "Invalid API key");
    if (!q || !source || !target) return refuse(400, "Invalid request: missing parameter");
    const { length } = [...q];
    if (length > mostCharacters)
      return refuse(400, `Invalid request: request (${length}) exceeds text limit (${mostCharacters})`);
    if (source !== "auto" && !languages.includes(source)) return refuse(400, `${source} is not supported`);
    if (!languages.includes(target)) return refuse(400, `${target} is not supported`);
    const translatedText = translated(q, target);
    return {
      body: { translatedText: format === "html" ? translatedText.replaceAll("'", "&#39;") : translatedText },
    };
  };

export const libreTranslate = libreTranslateOf(["zh-Hans", "zh-Hant"], "key of this server");
