import { languageOf, translated } from "./translated.ts";
import type { WebAnswer, WebService } from "./Web.ts";

const languages = "ar de en es fr hi id it ja ko ms pt ru sv th tr uk vi zh-CN zh-TW".split(" ");
const mostBytes = 500;

/** It answers everything with status 200, and tells of its troubles in place of the translation. */
export const myMemory: WebService = ({ method, path, query }) => {
  if (method !== "GET" || path !== "/get") return { status: 404 };
  const q = query.get("q") ?? "";
  const [source = "", target = ""] = (query.get("langpair") ?? "").split("|");
  if (q.trim() === "") return trouble("NO QUERY SPECIFIED. EXAMPLE REQUEST: GET?Q=HELLO&LANGPAIR=EN|IT");
  if (Buffer.byteLength(q) > mostBytes)
    return trouble(`QUERY LENGTH LIMIT EXCEEDED. MAX ALLOWED QUERY : ${mostBytes} CHARS`);
  if (!languages.includes(target) || !["autodetect", ...languages].includes(source.toLowerCase()))
    return trouble("INVALID LANGUAGE PAIR SPECIFIED. EXAMPLE: LANGPAIR=EN|IT USING 2 LETTER ISO OR RFC3066");
  const spoken = source.toLowerCase() === "autodetect" ? languageOf(q) : source;
  if (spoken === target) return trouble("PLEASE SELECT TWO DISTINCT LANGUAGES");
  const translatedText = translated(q, target).replaceAll("'", "&#39;");
  return {
    body: { responseData: { translatedText, match: 0.85 }, responseDetails: "", responseStatus: 200 },
  };
};

const trouble = (text: string): WebAnswer => ({
  body: { responseData: { translatedText: text }, responseDetails: text, responseStatus: "403" },
});
