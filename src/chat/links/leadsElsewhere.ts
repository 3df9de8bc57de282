import { splitLinks } from "../richText/segments/splitLinks.ts";
import { externalAddress } from "./externalAddress.ts";
import { normalizeTelegramLink, readPlainLink } from "./telegramLinks.ts";

/** Letters that pass for Latin ones. */
const lookalikes = new Map(
  Array.from("аеорсухіјѕԁһӏԛԝκοανριυı", (letter, index) => [letter, "aeopcyxijsdhlqwkoavpiui"[index]!]),
);

/** Whether words name an address, and none that the link below them leads to. */
export function leadsElsewhere(link: string, words: string): boolean {
  const place = placeOf(link);
  if (place === undefined) return false;
  // "https://bank.example@evil.example" leads to the latter.
  if (/^https?:\/\/[^/?#]*@/i.test(link.trim())) return true;
  const read = words
    .normalize("NFKC")
    .replace(/\p{Cf}/gu, "")
    .toLowerCase();
  const named = splitLinks(latin(read)).flatMap((part) => (typeof part === "string" ? [] : part.link));
  // Those with letters of their own language, which the search above doesn't know.
  const others = read.split(/[\s()[\]<>"',;|]+/).map((word) => word.replace(/[.:!?…]+$/, ""));
  const honest = others.filter((address) => !isDisguised(address));
  return named.length > 0 && ![...named, ...honest].some((address) => placeOf(address) === place);
}

/** The site, or the account within Telegram: whose an address is. */
function placeOf(address: string): string | undefined {
  const telegram = normalizeTelegramLink(address);
  if (telegram) {
    const target = readPlainLink(telegram);
    return target && "username" in target ? `@${target.username.toLowerCase()}` : telegram;
  }
  const external = externalAddress(address);
  if (!external) return undefined;
  const { protocol, hostname, pathname, href } = new URL(external);
  if (protocol === "mailto:") return pathname.split("@").at(-1)!.toLowerCase();
  return hostname === "" ? href : hostname.replace(/^www\./, "");
}

const latin = (text: string) => text.replace(/[^ -~]/g, (letter) => lookalikes.get(letter) ?? letter);

/** "аррӏе.com", written in Cyrillic. */
function isDisguised(address: string): boolean {
  const host = address.replace(/^[a-z]+:\/\//, "").split("/")[0]!;
  const read = latin(host);
  return read !== host && /^[ -~]*$/.test(read);
}
