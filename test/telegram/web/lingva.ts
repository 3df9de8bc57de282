import { translated } from "./translated.ts";
import type { WebService } from "./Web.ts";

/** Those that the program offers and some more. "auto" is only to translate from. */
const languages = "ar de en es fr hi id it ja ko ms pt ru sv th tr uk vi zh zh_HANT".split(" ");

/** It takes a text as one part of the path. The server in front of it reads lines of 8 KB. */
export const lingva: WebService = ({ method, path }) => {
  if (path.length > 8000)
    return { status: 414, body: "<html><title>414 Request-URI Too Large</title></html>" };
  const [root, api, version, ...query] = path.split("/").map(decodeURIComponent);
  if (root || api !== "api" || version !== "v1" || query.length !== 3)
    return { status: 404, body: { error: "Not Found" } };
  if (method !== "GET") return { status: 405, body: { error: "Method Not Allowed" } };
  const [source = "", target = "", text = ""] = query;
  if (!languages.includes(target)) return { status: 400, body: { error: "Invalid target language" } };
  if (source !== "auto" && !languages.includes(source))
    return { status: 400, body: { error: "Invalid source language" } };
  return { body: { translation: translated(text, target) } };
};
