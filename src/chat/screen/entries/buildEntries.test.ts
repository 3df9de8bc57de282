import { describe, expect, it } from "vitest";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { buildEntries } from "./buildEntries.ts";

const message = (id: number, fields: Partial<ChatMessage> = {}) =>
  ChatMessage.create({
    id,
    date: 1000 + id,
    senderId: 5,
    contentType: "messageText",
    text: `${id}`,
    ...fields,
  });

const photo = (id: number, fields: Partial<ChatMessage> = {}) =>
  message(id, { contentType: "messagePhoto", image: { id: 900 + id }, mediaAlbumId: 7n, ...fields });

const headings = (...args: Parameters<typeof buildEntries>) =>
  buildEntries(...args).filter((entry) => "above" in entry);
const groups = (...args: Parameters<typeof buildEntries>) =>
  buildEntries(...args).filter((entry) => "messageIds" in entry);
const keys = (...args: Parameters<typeof buildEntries>) => groups(...args).map(({ key }) => key);

describe("albums", () => {
  it("keep a video that came without a picture", () => {
    const video = photo(2, { contentType: "messageVideo", image: undefined, video: { id: 7 } });
    expect(keys([photo(1), video, photo(3)])).toEqual(["album-1-2-3"]);
  });

  it("are one row, whose messages fit each other", () => {
    expect(keys([photo(1), photo(2), photo(3), message(4)])).toEqual(["album-1-2-3", "message-4"]);
    expect(keys([photo(1), message(2)])).toEqual(["message-1", "message-2"]);
  });

  it.each<[string, Partial<ChatMessage>]>([
    ["another sender", { senderId: 6 }],
    ["another album", { mediaAlbumId: 8n }],
    ["another direction", { isOutgoing: true }],
    ["a long pause", { date: 2000 }],
    ["a service message", { isService: true }],
  ])("end at %s", (_, fields) => {
    expect(keys([photo(1), photo(2, fields)])).toEqual(["message-1", "message-2"]);
  });

  it("are cut by the unread divider", () => {
    const options = { dividerId: 2 };
    expect(keys([photo(1), photo(2), photo(3)], options)).toEqual(["message-1", "album-2-3"]);
    expect(headings([photo(1), photo(2), photo(3)], options).at(-1)).toMatchObject({
      above: 2,
      hasUnreadDivider: true,
      time: undefined,
    });
  });
});

it("says the time at the start and after more than five minutes", () => {
  const messages = [10, 310, 611].map((date, index) => message(index + 1, { date }));
  expect(headings(messages).map(({ above, time }) => [above, time])).toEqual([
    [1, 10],
    [3, 611],
  ]);
});

it("says when another day begins, however busy it is", () => {
  const midnight = new Date(2026, 2, 29).getTime() / 1000;
  const messages = [-200, -100, 0, 100].map((seconds, index) => message(index, { date: midnight + seconds }));
  expect(headings(messages).map(({ time }) => time)).toEqual([midnight - 200, midnight]);
  const album = [-1, 0, 1].map((seconds, index) => photo(index, { date: midnight + seconds }));
  expect(headings([...album, message(3, { date: midnight + 60 })]).map(({ time }) => time)).toEqual([
    midnight - 1,
    midnight,
  ]);
});

it("marks only the newest message as a repetition", () => {
  const repeats = (...messages: ChatMessage[]) => groups(messages).map(({ isRepeat }) => isRepeat);
  const text = { text: " yes " };
  expect(repeats(message(1, text), message(2, text), message(3, { text: "yes" }))).toEqual([
    false,
    false,
    true,
  ]);
  expect(repeats(message(1, { text: " " }), message(2, { text: " " }))).toEqual([false, false]);
  const image = { id: 3 };
  expect(repeats(photo(1, { image, mediaAlbumId: 0n }), photo(2, { image, mediaAlbumId: 0n }))).toEqual([
    false,
    true,
  ]);
  expect(repeats(photo(1, { mediaAlbumId: 0n }), photo(2, { mediaAlbumId: 0n }))).toEqual([false, false]);
});
