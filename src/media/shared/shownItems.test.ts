/*
 * Checks the selection behind the media tabs: the order of videos, the download filter, the search
 * and the removal of repeated music. Messages are made with just the fields that a case needs, and
 * results are compared by message id.
 */
import { describe, expect, test } from "vitest";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { shownItems } from "./shownItems.ts";

type Selection = Parameters<typeof shownItems>[0];

const state = (downloadedSize: number, isCompleted = false, isDownloading = false) => ({
  downloadedSize,
  totalSize: 10,
  isCompleted,
  isDownloading,
});

/**
 * The defaults let everything through in the order given, so a test names only the parts of the
 * selection that it is about.
 */
function ids(messages: ChatMessage[], selection: Partial<Selection>): number[] {
  const all = {
    kind: "files",
    query: "",
    fileFilter: "all",
    sourceOf: () => "",
    stateOf: () => undefined,
  } as const;
  return shownItems({ ...all, messages, ...selection }).map(({ id }) => id);
}

test("videos that can be seen at once come first, then the newest", () => {
  // Message 1 is complete and ranks 3, message 3 has some bytes and ranks 2, message 2 is
  // downloading without any yet and ranks 1. Message 5 is idle and 4 and 6 have no state: these
  // share rank 0 and go by date, 6 before 5 before 4.
  const states = { 1: state(10, true), 2: state(0, false, true), 3: state(4), 5: state(0) };
  const videos = [6, 5, 4, 3, 2, 1].map((id) => ChatMessage.create({ id, date: id }));
  const stateOf = ({ id }: ChatMessage) => states[id as keyof typeof states];
  expect(ids(videos, { kind: "videos", stateOf })).toEqual([1, 3, 2, 6, 5, 4]);
  expect(ids(videos, { fileFilter: "downloaded", stateOf })).toEqual([1]);
  expect(ids(videos, { fileFilter: "notDownloaded", stateOf })).toEqual([6, 5, 4, 3, 2]);
});

describe("a search", () => {
  const file = { size: 1, isDownloaded: false };
  const messages = [
    ChatMessage.create({ id: 1, text: "the Garden", document: { ...file, fileName: "Plan_v3.pdf" } }),
    ChatMessage.create({ id: 2, senderName: "Ana Ferreira" }),
    ChatMessage.create({ id: 3, music: { title: "Tide", performer: "Low Water", duration: 3 } }),
  ];
  test.each([
    ["PLAN", [1]],
    // Telegram finds words wherever they stand.
    ["plan garden", [1]],
    ["ana", [2]],
    ["low water", [3]],
    ["harbour", [1, 2, 3]],
    ["garden ana", []],
  ])("for %s", (query, found) => {
    // All three messages are given the same chat title, which is why "harbour" finds each of them.
    expect(ids(messages, { query, sourceOf: () => "Harbour" })).toEqual(found);
  });
});

test("lists a piece of music once, and keeps apart what has no name", () => {
  const music = (id: number, title: string, duration: number, file: number) =>
    ChatMessage.create({ id, music: { title, performer: " Sea ", duration, file: { id: file } } });
  const nameless = (id: number, file: number) =>
    ChatMessage.create({ id, music: { title: "", duration: 0, file: { id: file } } });
  // The second piece differs from the first in case and a space only, and is dropped; the third is
  // a second longer and stays. The nameless ones are told apart by file: 5 and 6 share file 9, so
  // 5 alone is kept.
  const pieces = [music(1, "Tide", 60, 1), music(2, "tide ", 60, 2), music(3, "Tide", 61, 3)];
  expect(ids([...pieces, nameless(4, 8), nameless(5, 9), nameless(6, 9)], { kind: "music" })).toEqual([
    1, 3, 4, 5,
  ]);
});
