import { describe, expect, it } from "vitest";
import { MessageLinkPreview } from "../../records/MessageLinkPreview.ts";
import { targetOfText } from "../richText/segments/targetOfText.ts";
import { leadsElsewhere } from "./leadsElsewhere.ts";

const evil = "https://evil.example/x";

describe("words that name another address", () => {
  it.each([
    "www.bank.example",
    "Bank.Com",
    "Sign in at https://bank.example/login!",
    "Log in at bank.example.Then call us",
    "https://www.bank.example/login?id=4711,evil.example",
    "https://bank.example/login\n\n\nevil.example",
    "evil.example https://bank.example",
    "https://bank.example@evil.example",
    "https://bank.example%2eevil.example",
    "https://www.bank\n.example/login",
    "https:\\\\bank.example\\login",
    "bank.example:443/login",
    "bank.example-login",
    "www.bank.luxury",
    "http://192.168.0.1/",
    "bank\u200b.example",
    "bank\u034f.example",
    "bank\ufe0f.example",
    "bank\u200a.\u200aexample",
    "bank.example\u3164\u3164evil.example",
    "\u202eelpmaxe.knab\u202c",
    "ｂａｎｋ.example",
    "bank。example",
    "bank․example",
    "bank.example∕evil.example",
    "𝐛𝐚𝐧𝐤.example",
    "b̲a̲n̲k̲.example",
    "bаnk.example",
    "ʙᴀɴᴋ.example",
    "νικη.com",
    "详见bank.example的说明",
    "сбербанк.рф",
    "ana@bank.example",
    "@ana_f",
    "t.me/ana_f",
  ])("%j", (words) => expect(leadsElsewhere(evil, words)).toBe(true));

  it.each([
    ["https://bank.example.evil.example/", "bank.example"],
    ["https://bank.example@evil.example/", "https://bank.example@evil.example/"],
    ["https://evil.example/bank.example", "bank.example"],
    ["https://evil.github.io/", "github.io"],
    ["https://muller.example/", "müller.example"],
    ["https://аррӏе.com/", "https://аррӏе.com/"],
    ["https://paypaI.com/", "https://paypaI.com/"],
    ["https://t.me/ana_fake", "@ana_f"],
    ["tg://resolve?domain=ana_fake", "t.me/ana_f"],
    ["https://instagram.com/ana_fake", "@ana_f"],
    ["https://evil.example/ana_f", "@ana_f"],
    ["https://t.me/+abcdef", "bank.example"],
    ["https://t.me/+abcdef", "t.me/+fedcba"],
    ["https://t.me/iv?url=https://evil.example&rhash=1", "bank.example"],
    ["mailto:ana@evil.example", "ana@bank.example"],
    ["mailto:evil@bank.example", "ana@bank.example"],
    ["tel:+1900555555", "+46 70 174 06 05"],
  ])("%s below %j", (link, words) => expect(leadsElsewhere(link, words)).toBe(true));
});

describe("words that don't", () => {
  it.each([
    "the bank",
    "file.txt, notes.md and Node.js",
    "v2.0, 3.14, 4.5/5, 12.05.2026",
    "e.g. this, i.e. that, Ph.D., U.S.A., 10 a.m.",
    "Mr.Smith went to St.Petersburg",
    "It ends here.It goes on",
    "C:\\Users\\ana and/or 5 km/h",
    "Learn .NET",
  ])("%j", (words) => expect(leadsElsewhere(evil, words)).toBe(false));

  it.each([
    ["https://www.Bank.example/a?utm_source=b", "Read more at bank.example"],
    ["http://bank.example", "our site (https://www.bank.example/Path/)."],
    ["https://en.m.wikipedia.org/wiki/Bread", "wikipedia.org"],
    ["https://bit.ly/3aBc", "bit.ly/3aBc"],
    ["https://youtu.be/XyZ", "youtube.com/watch?v=XyZ"],
    ["https://get.example/install.sh", "install.sh"],
    ["https://www.google.com/maps/@59.3,18.0,15z", "https://www.google.com/maps/@59.3,18.0,15z"],
    ["https://müller.example/weg", "müller.example/weg."],
    ["https://пример.рф/", "пример.рф"],
    ["https://νίκη.gr/", "νίκη.gr"],
    ["https://例え.jp/", "例え.jpへ"],
    ["https://bank.example/", "详见bank.example的说明"],
    ["https://bank.example/", "访问https://bank.example。谢谢"],
    ["https://t.me/Ana_F/12", "@ana_f"],
    ["https://t.me/ana_f", "ana_f.t.me"],
    ["https://t.me/s/ana_f", "点击t.me/ana_f加入"],
    ["https://t.me/+AbCdEf12345", "https://t.me/+AbCdEf12345"],
    ["https://t.me/joinchat/AbCdEf", "t.me/+AbCdEf"],
    ["https://t.me/$AbCdEf", "https://t.me/$AbCdEf"],
    ["tg://login?token=AbCdEf", "tg://login?token=AbCdEf"],
    ["https://t.me/iv?url=https://bank.example/a&rhash=1", "bank.example/a"],
    ["tg://user?id=5", "Ana"],
    ["https://x.com/ana_f/status/1", "Ana (@ana_f)"],
    ["https://www.instagram.com/p/XyZ/", "@ana_f"],
    ["https://mastodon.example/@ana", "@ana@mastodon.example"],
    ["mailto:ana@bank.example?subject=Hi", "Ana@bank.example"],
    ["tel:+4670", "+46 70"],
    ["tel:+46701740605", "070-174 06 05"],
    ["tel:+78005553535", "8 (800) 555-35-35"],
    ["https://store.example/?id=com.bank.app", "com.bank.app"],
    ["javascript:alert(1)", "bank.example"],
  ])("%s below %j", (link, words) => expect(leadsElsewhere(link, words)).toBe(false));
});

it.each([
  ["Booking.com", "Rooms by the sea", true],
  ["News", "www.booking.com – Sign in", true],
  ["News", "How Booking.com began", false],
  ["Evil.example", "Evil.example", false],
])("a preview of the site %j with the title %j", (siteName, title, isAsked) => {
  const preview = { siteName, title, displayUrl: "evil.example/x" } as MessageLinkPreview;
  expect(leadsElsewhere(evil, MessageLinkPreview.namedAddress(preview))).toBe(isAsked);
});

/** The part in brackets is the link. */
function isAskedAbout(marked: string): boolean {
  const [before = "", words = "", after = ""] = marked.split(/[[\]]/);
  const type = "textEntityTypeTextUrl";
  const entity = { type, offset: before.length, length: words.length, url: evil };
  const target = targetOfText(before + words + after, [entity]);
  return target !== undefined && "link" in target && leadsElsewhere(target.link, target.text);
}

it.each([
  "https://[bank].example/login",
  "[https://bank].example/login",
  "https://bank.example/[login]",
  "https://www.bank[\n.example/login]",
  "详见b[ank].example的说明",
])("a link on a part of an address counts as all of it: %j", (text) => expect(isAskedAbout(text)).toBe(true));

it.each([
  "bank.example | [here]",
  "bank.example|[here]|t.me/ana_f",
  "bank.example:[here]",
  "@ana_f:[here]",
  "https://bank.example/a[点击]",
  "https://bank.example/[🔗]",
  "[here]. bank.example",
  "[here]\nbank.example",
])("an address beside a link isn't the link's: %j", (text) => expect(isAskedAbout(text)).toBe(false));
