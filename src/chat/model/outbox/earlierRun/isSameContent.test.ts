import { expect, test } from "vitest";
import type { MessageContent } from "../../../../../protocol/generated/td.ts";
import { contents } from "../../sending/contents.ts";
import { isSameContent } from "./isSameContent.ts";

const caption = { text: "Look", entities: [] };
const photo = (path: string, width: number, height: number, text = "Look") =>
  ({
    "@type": "messagePhoto",
    caption: { text },
    photo: { sizes: [{ width, height, photo: { local: { "@type": "localFile", path } } }] },
  }) as unknown as MessageContent;

test.each([
  ["where it was", photo("/tmp/a.jpg", 1, 1), [true, true]],
  ["moved by TDLib", photo("/photos/1.jpg", 1280, 960), [false, true]],
  ["made smaller by Telegram", photo("", 2560, 1920), [false, true]],
  ["of another shape", photo("/photos/1.jpg", 960, 1280), [false, false]],
  ["with other words", photo("/tmp/a.jpg", 1280, 960, "See"), [false, false]],
])("knows a photo %s", (_, content, isSame) => {
  const sent = contents.media({ kind: "photo", path: "/tmp/a.jpg", width: 4000, height: 3000 }, caption);
  expect([false, true].map((mayBeMoved) => isSameContent(sent, content, mayBeMoved))).toEqual(isSame);
});

test("knows a text of which TDLib changed blanks and accents", () => {
  // As names of files are written on a Mac.
  const typed = " A\u030arhus\u00a0at 8\r\n";
  const sent = contents.text({ text: typed, entities: [] });
  const kept = { "@type": "messageText", text: { text: "Arhus at 8" } } as unknown as MessageContent;
  expect(isSameContent(sent, kept, false)).toBe(true);
});
