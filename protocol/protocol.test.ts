import { expect, test } from "vitest";
import { externalUrl } from "./externalUrl.ts";
import { packMessage, unpackMessage } from "./packMessage.ts";
import { closedClientId } from "./tdSocket.ts";

test("bytes travel beside the text, wherever they stand", () => {
  const message = {
    id: 3,
    args: ["é", new Uint8Array([0, 255]), null, { inner: Buffer.from("abc"), flag: true }, new Uint8Array()],
  };
  expect(unpackMessage(packMessage(message))).toEqual({
    id: 3,
    args: [
      "é",
      new Uint8Array([0, 255]),
      null,
      { inner: new Uint8Array([97, 98, 99]), flag: true },
      new Uint8Array(),
    ],
  });
});

test.each([
  ["https://example.org/a?b#c", "https://example.org/a?b#c"],
  ["HTTP://Example.org", "http://example.org/"],
  ["mailto:a@example.org", "mailto:a@example.org"],
  ["tel:+1555", "tel:+1555"],
  ["javascript:alert(1)", undefined],
  [" java\nscript:alert(1)", undefined],
  ["file:///etc/passwd", undefined],
  ["data:text/html,x", undefined],
  ["--help", undefined],
])("%j leaves the program as %j", (text, url) => expect(externalUrl(text)).toBe(url));

test("only the library's own report closes a client, not a message that quotes it", () => {
  const state = { "@type": "authorizationStateClosed" };
  const report = { "@type": "updateAuthorizationState", authorization_state: state, "@client_id": 4 };
  expect(closedClientId(JSON.stringify(report))).toBe(4);
  expect(closedClientId(JSON.stringify({ text: JSON.stringify(report) }))).toBeUndefined();
  expect(closedClientId(JSON.stringify({ ...state, "@extra": "1" }))).toBeUndefined();
});
