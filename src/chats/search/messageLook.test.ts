import { expect, it } from "vitest";
import { usernameOf } from "../../people/usernameOf.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { ChatSummary } from "../../records/ChatSummary.ts";
import { messageLook } from "./messageLook.ts";

const source = ChatSummary.create({ chatId: 5, title: "Hikers" });
const texts = (message: Partial<ChatMessage>) => {
  const { title, subtitle } = messageLook(ChatMessage.create({ id: 1, chatId: 5, ...message }), source);
  return [title, subtitle];
};

it("titles a message by what it carries", () => {
  const image = { id: 3 };
  const document = { fileName: "map.pdf", size: 2048, file: image, isDownloaded: false };
  expect(texts({ document, image, text: "See page 2" })).toEqual(["map.pdf", "2 KB · Hikers"]);
  expect(texts({ voice: { file: image, duration: 65 } })).toEqual(["Voice Messages", "1:05 · Hikers"]);
  expect(texts({ image, text: "[Image]", isPlaceholder: true })).toEqual(["[Image]", "Hikers"]);
  expect(texts({ image, text: "Our\nhut" })).toEqual(["Our hut", "Hikers · Our hut"]);
  expect(texts({ text: " " })).toEqual(["[Message]", "Hikers"]);
});

it.each([
  ["https://t.me/Some_Name/12", "Some_Name"],
  ["see TELEGRAM.me/@abc now", "abc"],
  [" @someone ", "someone"],
  ["@ab", undefined],
  ["a".repeat(33), undefined],
  ["two words", undefined],
  ["https://snort.me/abc", undefined],
])("finds the username in %s", (text, username) => {
  expect(usernameOf(text)).toBe(username);
});
