import { isFileName } from "../../records/parse/text/isFileName.ts";
import { isSiteName } from "../../records/parse/text/isSiteName.ts";

/** An address that stands in a text, as a person reads it. */
export interface ReadAddress {
  /** Where it stands in what `asRead` makes of the text. */
  readonly start: number;
  readonly end: number;
  /** Where it leads. Without blanks around a name, it may read in more than one way. */
  readonly links: readonly string[];
}

const letter = String.raw`[\p{L}\p{N}\p{M}]`;
const label = String.raw`${letter}(?:[\p{L}\p{N}\p{M}_-]{0,62}${letter})?`;
const host = String.raw`${label}(?:\n?\.${label}){1,16}`;
/** Letters of the languages that need no blanks. */
const unspaced = String.raw`\p{Script=Han}\p{Script=Hira}\p{Script=Kana}\p{Script=Hang}\p{Script=Thai}\p{Script=Laoo}\p{Script=Khmr}\p{Script=Mymr}ー`;
const path = String.raw`(?::\d{1,5}(?!\d))?(?:[/?#](?:(?![${unspaced}"'<>])[!-~\p{L}\p{M}\p{N}])*)?`;
const address = new RegExp(
  [
    String.raw`(?<link>(?:tg|mailto):[^\s"'<>«»“”]+)`,
    String.raw`(?:https?|ftp):\/*(?<named>\[[\da-f:.]+\]|${label}(?:\n?\.${label}){0,16})(?<namedPath>${path})`,
    String.raw`(?<user>[\w.+-]{1,64})@(?<mailHost>${host})`,
    `(?<host>${host})(?<path>${path})`,
    String.raw`(?<![\w@])@(?<account>\w{4,32})(?![\w@])`,
  ].join("|"),
  "giu",
);

/** Finds what reads as an address of the web, of mail or of an account. Takes a text from `asRead`. */
export function addressesIn(read: string): readonly ReadAddress[] {
  if (!/[.@:]/.test(read)) return [];
  const latin = inLatin(read);
  const found: ReadAddress[] = [];
  for (const match of latin.matchAll(address)) {
    const { link, named, namedPath, user, mailHost, host, path, account } = match.groups!;
    const start = match.index;
    const add = (links: readonly string[], end = start + match[0].length) =>
      found.push({ start, end, links });
    /** Letters of other languages stay what they are, unless all of them pass for Latin ones. */
    const written = (part: string, at: number) =>
      (/^[\n -~]*$/.test(part) ? unmasked(part) : read.slice(at, at + part.length)).replaceAll("\n", "");
    if (link) add([link]);
    else if (account) add([`@${unmasked(account)}`]);
    else if (named) {
      const name = written(named, start + match[0].length - namedPath!.length - named.length);
      const names = new Set([...withoutNeighbours(name), siteIn(name) ?? name]);
      add([...names].map((host) => `https://${host}${plainPath(namedPath!)}`));
    } else if (mailHost) {
      const name = siteIn(written(mailHost, start + user!.length + 1));
      if (name) add(withoutNeighbours(name).map((host) => `mailto:${user}@${host}`));
    } else if (host) {
      const whole = written(host, start);
      const isClear =
        /^www\./i.test(whole) ||
        (/\.[a-z]{2,}$|^(?:\d{1,3}\.){3}\d{1,3}$/.test(whole) && /^(?::\d|[/?#].)/.test(path!));
      if (!isClear && (isFileName(match[0]) || programName.test(whole))) continue;
      const name = siteIn(whole) ?? (isClear ? whole : undefined);
      if (!name) continue;
      const rest = name.length === whole.length ? plainPath(path!) : "";
      add(withoutNeighbours(name).map((host) => `https://${host}${rest}`));
    }
  }
  return found;
}

/** "com.example.app" is how programs are called, not sites. */
const programName = /^(?:com|org|net)\.[a-z]/i;

/** Up to the last ending that sites have: "bank.example.Then" is the end of a sentence. */
function siteIn(host: string): string | undefined {
  const labels = host.split(".");
  for (; labels.length > 1; labels.pop()) {
    const [ending, ...more] = withoutNeighbours(labels.join("."));
    for (const name of [ending!, ...more, ending!.replace(/[-_][^.]*$/, "")]) {
      if (isSiteName(name)) return name;
    }
  }
  return undefined;
}

const neighbours = new RegExp(`^[${unspaced}]+(?=[a-z0-9])|(?<=[a-z0-9])[${unspaced}]+$`, "giu");

function withoutNeighbours(host: string): readonly string[] {
  const alone = host.replace(neighbours, "");
  return alone === host ? [host] : [host, alone];
}

/** A sentence may go on right behind an address. */
const plainPath = (path: string) => /^[!-~]*/.exec(path)![0].replace(/[.,:;!?)\]}|*]+$/, "");

/** Latin letters, each with those of others that pass for it. */
const lookalikes = new Map(
  "aаαɑАΑᴀ bВΒʙ cсСᴄ dԁᴅ eеЕΕᴇ gɡցɢ hһհНΗʜ iіιıІΙɪ jјЈᴊ kκКΚᴋк lӏʟ mМΜᴍ nոΝɴ oоοօОΟᴏ pрρРΡᴘ qԛ rʀ sѕЅ tТΤᴛ uυսᴜ vνᴠ wԝᴡ xхХΧ yуУΥʏ zΖᴢ"
    .split(" ")
    .flatMap(([latin = "", ...others]) => others.map((letter) => [letter, latin])),
);

/** As long as the text. */
const inLatin = (text: string) => text.replace(/[^ -~]/g, (letter) => lookalikes.get(letter) ?? letter);

/** Whether a name is written in letters that all pass for Latin ones: "аррӏе.com" in Cyrillic. */
export const readsAsLatin = (name: string) => !/^[ -~]*$/.test(name) && /^[ -~]*$/.test(inLatin(name));

/** "paypaI" with a large "i" reads as one with an "l". */
const unmasked = (name: string) =>
  name.replace(/(?<![\w-])[a-z\d_-]+I[a-zI\d_-]*(?![\w-])/g, (word) => word.replaceAll("I", "l"));

/**
 * What a person sees of a text: neither signs without a shape nor the difference between dots, slashes and letters of
 * other widths. Words that were turned around stand as they look.
 */
export function asRead(text: string): string {
  return (
    text
      .replace(/[\u202d\u202e]([^\u202c\n]*)/g, (whole, turned: string) =>
        whole.startsWith("\u202e") ? [...turned].reverse().join("") : turned,
      )
      .replace(/[\u115f\u1160\u2800\u3164\uffa0]/g, " ")
      .replace(/[\p{Cf}\p{DI}]/gu, "")
      .replace(/[。｡](?=[a-z\d])/gi, ".")
      .replace(/[\u2024\u2027\u2219\u22c5\u00b7\u06d4\u0701\u0702\ua4f8]/g, ".")
      .replace(/[\u2044\u2215\u29f8\u2571\\]/g, "/")
      .replace(/[\ua789\u2236\u02d0\u05c3]/g, ":")
      // Too narrow to be seen.
      .replace(/[\u2005-\u200a\u202f\u205f]{0,9}\.[\u2005-\u200a\u202f\u205f]{0,9}/g, ".")
      .normalize("NFKC")
      .replace(/(?<=[a-z\d.])\p{M}+/giu, "")
  );
}
