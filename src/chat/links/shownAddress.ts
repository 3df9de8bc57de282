import { readsAsLatin } from "./addressesIn.ts";
import { externalAddress } from "./externalAddress.ts";
import { normalizeTelegramLink } from "./telegramLinks.ts";

/** An address in three pieces, of which the one in the middle says whose it is. */
type ShownAddress = readonly [before: string, site: string, rest: string];

const longestRest = 60;

/** Where a link leads, for people to read. */
export function shownAddress(link: string): ShownAddress {
  const { protocol, host, hostname, pathname, search, href } = new URL(
    normalizeTelegramLink(link) ?? externalAddress(link)!,
  );
  const rest = readable(pathname + search);
  if (protocol === "mailto:" || protocol === "tel:") return ["", rest, ""];
  if (!protocol.startsWith("http")) return ["", readable(href), ""];
  // "xn--…" is told in letters, unless they pass for others.
  const written = /^(?:[a-z]+:)?\/*([^/?#\\@]+)/i.exec(link.trim())?.[1]?.normalize("NFKC").toLowerCase();
  const isWritten =
    written && !readsAsLatin(written) && URL.parse(`https://${written}`)?.hostname === hostname;
  const [, before, site] = owner.exec(isWritten ? written : host) ?? ["", "", host];
  const path = rest === "/" ? "" : rest;
  return [before!, site!, path.length > longestRest ? `${path.slice(0, longestRest)}…` : path];
}

/** "bank.example.evil.co.uk" belongs to "evil.co.uk". */
const owner = /^(.*?\.)?([^.]+\.(?:[a-z]{2,3}\.[a-z]{2}|[^.\d][^.]*))$/;

function readable(text: string): string {
  try {
    return decodeURIComponent(text).replace(/[\s\p{Cc}\p{Cf}\p{DI}]+/gu, " ");
  } catch {
    return text;
  }
}
