import { expect, it } from "vitest";
import { shownAddress } from "./shownAddress.ts";

it.each([
  ["https://bank.example.evil.co.uk/a%20b?c", "bank.example.|evil.co.uk|/a b?c"],
  ["https://bank.example@evil.example:8080", "|evil.example:8080|"],
  [
    `https://${"bank.".repeat(40)}evil.example/${"x".repeat(99)}`,
    `${"bank.".repeat(40)}|evil.example|/${"x".repeat(59)}…`,
  ],
  ["https://пример.example/путь", "|пример.example|/путь"],
  ["https://аррӏе.com/", "|xn--80ak6aa92e.com|"],
  ["http://192.168.0.1/", "|192.168.0.1|"],
  ["t.me/ana_fake", "|t.me|/ana_fake"],
  ["https://evil.example/%E2%80%AEfdp", "|evil.example|/ fdp"],
  ["mailto:ana@evil.example?subject=Hi", "|ana@evil.example?subject=Hi|"],
  ["tg://user?id=5", "|tg://user?id=5|"],
])("%s is shown as %s", (link, shown) => expect(shownAddress(link).join("|")).toBe(shown));
