import { expect, it } from "vitest";
import { normalizeTelegramLink, readPlainLink } from "./telegramLinks.ts";

it.each([
  [" TG://Resolve?domain=Ana ", "TG://Resolve?domain=Ana"],
  ["t.me/Ana", "https://t.me/Ana"],
  ["http://WWW.telegram.me/Ana/4", "https://www.telegram.me/Ana/4"],
  ["ana_f.t.me/4", "https://ana_f.t.me/4"],
  ["javascript://t.me/%0aalert(1)", undefined],
  ["https://t.me.example.org/ana", undefined],
  ["mailto:ana@t.me", undefined],
  ["", undefined],
])("%j goes to TDLib as %j", (link, normalized) => {
  expect(normalizeTelegramLink(link)).toBe(normalized);
});

const post = 2 ** 20;

it.each([
  ["tg://user?id=12", { userId: 12 }],
  ["tg://user?id=ana", undefined],
  ["tg:resolve?username=ana&post=3", { username: "ana", messageId: 3 * post }],
  ["https://t.me/ana", { username: "ana" }],
  ["https://t.me/ana/42", { username: "ana", messageId: 42 * post }],
  ["https://t.me/ana/photo", { username: "ana" }],
  ["https://ana_f.t.me/42", { username: "ana_f", messageId: 42 * post }],
  ["https://t.me/s/ana/42", { username: "ana", messageId: 42 * post }],
  ["https://t.me/c/1234/15", { chatId: -1001234, messageId: 15 * post }],
  ["https://t.me/c/1234", undefined],
  ["https://t.me/+abcdef", undefined],
  ["https://t.me/joinchat/abcdef", undefined],
  ["https://t.me/an", undefined],
  ["https://t.me/", undefined],
])("%s leads to %j by itself", (link, target) => {
  expect(readPlainLink(link)).toEqual(target);
});
