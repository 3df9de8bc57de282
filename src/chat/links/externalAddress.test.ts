import { expect, it } from "vitest";
import { externalAddress } from "./externalAddress.ts";

it.each([
  ["example.org/a", "https://example.org/a"],
  [" http://example.org ", "http://example.org/"],
  ["example.org:8080/a", "https://example.org:8080/a"],
  ["mailto:ana@example.org", "mailto:ana@example.org"],
  ["tel:+46701", "tel:+46701"],
  ["javascript:alert(1)", undefined],
  ["JavaScript://%0aalert(1)", undefined],
  ["java\nscript:alert(1)", undefined],
  ["data:text/html,x", undefined],
  ["file:///etc/passwd", undefined],
  ["intent://scan/#Intent;end", undefined],
  ["", undefined],
])("%j leaves the program as %j", (link, address) => {
  expect(externalAddress(link)).toBe(address);
});
