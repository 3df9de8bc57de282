import { isFileName } from "../../../records/parse/text/isFileName.ts";
import { isSiteName } from "../../../records/parse/text/isSiteName.ts";
import { telegramLink } from "../../../tdlib/telegramLink.ts";

/** Text as it stands, or a link that was found in it. */
type LinkedText = string | { readonly text: string; readonly link: string };

const address = String.raw`(?:https?:\/\/|www\.|t\.me\/|telegram\.me\/|tg:\/\/|zelk:\/\/theme\?)[^\s]+`;
// The number of labels is bounded: a long line of dots would otherwise take seconds.
const domain = String.raw`(?<![\w@.+-])(?:[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?\.){1,16}[a-z]{2,}(?![\w-])(?:\/[^\s]*)?`;
const username = String.raw`(?<![\w@])(@[A-Za-z0-9_]{4,32})`;

const links = {
  withDomains: new RegExp(`${address}|${username}|(${domain})`, "gi"),
  withoutDomains: new RegExp(`${address}|${username}`, "gi"),
};

/** Finds addresses and user names that Telegram didn't mark. A bare domain counts only where asked for. */
export function splitLinks(text: string, kind: keyof typeof links = "withDomains"): readonly LinkedText[] {
  if (!/[.@:]/.test(text)) return [text];
  const parts: LinkedText[] = [];
  let at = 0;
  for (const match of text.matchAll(links[kind])) {
    const [, name, bare] = match;
    const found = withoutEnd(match[0]);
    if (isFileName(found) || (bare && !isSiteName(bare.split("/")[0]!))) continue;
    if (match.index > at) parts.push(text.slice(at, match.index));
    parts.push({ text: found, link: name ? telegramLink(name.slice(1)) : found });
    at = match.index + found.length;
  }
  if (at < text.length) parts.push(text.slice(at));
  return parts;
}

/** Without what ends the sentence or closes a bracket around an address. */
function withoutEnd(address: string): string {
  /** How many brackets it closes that it hasn't opened. */
  let closed = address.split(")").length - address.split("(").length;
  let end = address.length;
  for (; /[.,:;!?…"'“”’«»)]/.test(address[end - 1]!); end--)
    if (address[end - 1] === ")" && closed-- <= 0) break;
  return address.slice(0, end);
}
