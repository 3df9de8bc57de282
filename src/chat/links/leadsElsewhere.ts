import { addressesIn, asRead } from "./addressesIn.ts";
import { externalAddress } from "./externalAddress.ts";
import { normalizeTelegramLink, readPlainLink } from "./telegramLinks.ts";

/**
 * Whether a person who reads the words expects another place than the link's. Every address in them counts, since the
 * true one may stand where nobody looks.
 */
export function leadsElsewhere(link: string, words: string): boolean {
  const place = placeOf(link);
  if (place === undefined) return false;
  // "https://bank.example@evil.example" leads to the latter.
  if (place.isMasked) return true;
  const read = asRead(words);
  if (place.number !== undefined) return !readsAsNumber(read, place.number);
  return addressesIn(read).some(({ links }) => !links.some((named) => isNamed(named, place)));
}

/** Whose an address is: a site, and the account there where strangers have theirs side by side. */
interface Place {
  readonly site: string;
  readonly account?: string;
  /** The link's own file, which may look like a site: "install.sh". */
  readonly file?: string;
  readonly number?: string;
  readonly isMasked?: boolean;
}

function placeOf(address: string): Place | undefined {
  const telegram = normalizeTelegramLink(address);
  if (telegram) return placeInTelegram(telegram);
  const external = externalAddress(address);
  if (!external) return undefined;
  const { protocol, hostname, pathname, username } = new URL(external);
  if (protocol === "tel:") return { site: "", number: pathname.replace(/\D/g, "") };
  if (protocol === "mailto:") {
    const [account, site = ""] = decoded(pathname)
      .toLowerCase()
      .split(/@(?=[^@]*$)/);
    return { site, account };
  }
  const host = hostname
    .replace(/\.$/, "")
    .replace(/(?:^|\.)(?:www|m|mobile)(?=\.[^.]+\.)/, "")
    .replace(/^\./, "");
  const site = otherNames.get(host) ?? host;
  const account = (networks.has(site) ? accountThere : markedAccount).exec(pathname)?.[1]?.toLowerCase();
  return { site, account, file: pathname.split("/").at(-1), isMasked: username !== "" };
}

function placeInTelegram(link: string): Place | undefined {
  const url = new URL(link);
  const page = url.pathname === "/iv" && url.searchParams.get("url");
  if (page) return placeOf(page);
  const target = readPlainLink(link);
  if (target && "username" in target) return { site: telegramSite, account: target.username.toLowerCase() };
  // Who it is stands above the chat.
  if (target && "userId" in target) return { site: telegramSite };
  const invitation =
    /^\/(?:joinchat\/|\+)([\w-]+)/i.exec(url.pathname)?.[1] ?? url.searchParams.get("invite");
  if (invitation) return { site: telegramSite, account: `+${invitation}` };
  const rest = (url.pathname + url.search).replace(/^\/|\/$/g, "");
  return { site: telegramSite, account: rest === "" ? undefined : rest };
}

const telegramSite = "t.me";

/** Sites with two names. */
const otherNames = new Map([
  ["youtu.be", "youtube.com"],
  ["twitter.com", "x.com"],
  ["fb.com", "facebook.com"],
  ["threads.com", "threads.net"],
]);

/** Where people have accounts that are written as "@name". */
const networks = new Set(
  "x.com instagram.com facebook.com threads.net tiktok.com youtube.com github.com vk.com medium.com".split(
    " ",
  ),
);
const accountThere =
  /^\/@?(?!(?:p|i|c|reels?|tv|stories|status|watch|shorts|live|playlist|channel|share|groups|events|search|hashtag)(?:\/|$))([\w.-]+)/i;
const markedAccount = /^\/@([\w.-]+)/;

/** Sites that give strangers a name below their own. */
const landlords =
  /^(?:(?:github|gitlab)\.io|(?:blogspot|wordpress|tumblr|weebly|wixsite|substack|herokuapp|firebaseapp|myshopify)\.com|(?:netlify|vercel|web)\.app|(?:pages|workers)\.dev|google\.com)$/;

function isNamed(address: string, place: Place): boolean {
  if (address.startsWith("@")) {
    const mayBe = place.site === telegramSite || networks.has(place.site);
    return mayBe && isSameAccount(address.slice(1).toLowerCase(), place.account);
  }
  const named = placeOf(address);
  if (!named || named.isMasked) return false;
  if (isSourceFile.test(named.site) && named.site === place.file?.toLowerCase()) return true;
  return isSameSite(named.site, place.site) && isSameAccount(named.account, place.account);
}

/** Endings of files that countries have, too. */
const isSourceFile = /^[^.]+\.(?:sh|rs|pl|so|ps|cc|ml|mk|as)$/;

const isSameAccount = (named: string | undefined, account: string | undefined) =>
  named === undefined || account === undefined || named === account;

/** "wikipedia.org" is also where "en.wikipedia.org" is. */
function isSameSite(named: string, site: string): boolean {
  if (named === site) return true;
  return (
    (site.endsWith(`.${named}`) && !landlords.test(named)) ||
    (site.includes(".") && named.endsWith(`.${site}`))
  );
}

/** The beginning is written in many ways: with the country, with "0" or "8" in its place, or with both. */
function readsAsNumber(read: string, number: string): boolean {
  const named = read.match(/\+?\d[\d\s()./-]{5,}\d/g) ?? [];
  return named.every((text) => number.endsWith(text.replace(/\D/g, "").replace(/^0+/, "").slice(-9)));
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
