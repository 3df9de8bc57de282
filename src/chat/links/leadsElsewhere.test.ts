import { expect, it } from "vitest";
import { leadsElsewhere } from "./leadsElsewhere.ts";

it.each([
  ["https://evil.example/", "www.bank.example"],
  ["https://evil.example/", "Sign in at https://bank.example/login!"],
  ["https://evil.example/", "bank\u200b.example"],
  ["https://evil.example/", "ｂａｎｋ.example"],
  ["https://bank.example.evil.example/", "bank.example"],
  ["https://bank.example@evil.example/", "https://bank.example@evil.example/"],
  ["https://аррӏе.com/", "https://аррӏе.com/"],
  ["https://t.me/ana_fake", "@ana_f"],
  ["tg://resolve?domain=ana_fake", "t.me/ana_f"],
  ["https://t.me/+abcdef", "bank.example"],
  ["mailto:ana@evil.example", "ana@bank.example"],
])("%s below the words %j", (link, words) => expect(leadsElsewhere(link, words)).toBe(true));

it.each([
  ["https://www.Bank.example/a?b", "bank.example"],
  ["https://bank.example/", "the bank"],
  ["https://bank.example/", "see notes.md"],
  ["https://müller.example/weg", "müller.example/weg."],
  ["https://пример.example/", "пример.example"],
  ["https://bank.example/", "详见bank.example的说明"],
  ["https://t.me/Ana_F/12", "@ana_f"],
  ["tg://user?id=5", "Ana"],
  ["mailto:ana@bank.example", "ana@bank.example"],
  ["tel:+4670", "+46 70"],
  ["javascript:alert(1)", "bank.example"],
])("%s is what %j says", (link, words) => expect(leadsElsewhere(link, words)).toBe(false));
