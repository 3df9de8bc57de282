import { beforeEach, expect, it } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { newChat, privateWith, startChats, textMessage, user } from "../store/testing/startChats.ts";
import { SearchViewModel } from "./SearchViewModel.ts";

let chats: Awaited<ReturnType<typeof startChats>>;
let model: SearchViewModel;
const found = (...chat_ids: readonly number[]) => ({ "@type": "chats", chat_ids });
const keys = (tab: Parameters<SearchViewModel["resultsFor"]>[0]) =>
  model.resultsFor(tab).map((hit) => hit.key);

beforeEach(async () => {
  chats = await startChats();
  for (const id of [10, 11, 12]) chats.library.push(newChat(id, privateWith(id), []));
  model = new SearchViewModel(chats.accounts.active.chats, chats.accounts.active.people);
});

it("finds chats, people without one, and public chats, each once", async () => {
  const publicChats = new Deferred<TdObject>();
  for (const id of [30, 31]) chats.library.push(user(id, `User ${id}`));
  chats.library
    .answer("searchChats", found(10, 11))
    .answer("searchContacts", { "@type": "users", user_ids: [11, 30, 31] })
    .answer("searchPublicChats", () => publicChats.promise)
    .answer("searchPublicChat", { "@type": "chat", id: 12 });
  chats.library.push(newChat(300, privateWith(30), []));
  model.search("anna", "chats");
  // What is known here doesn't wait for Telegram.
  await expect.poll(() => keys("chats")).toEqual(["chat 10", "chat 11", "user 30", "user 31"]);
  publicChats.resolve(found(10, 300, 12));
  await expect.poll(() => model.isLoading("chats")).toBe(false);
  expect(keys("chats")).toEqual(["chat 10", "chat 11", "user 30", "user 31", "chat 12"]);
});

it("finds somebody also when the user has only a secret chat with them", async () => {
  const secret = { "@type": "chatTypeSecret", secret_chat_id: 5, user_id: 30 };
  chats.library.push(user(30, "Anna"));
  chats.library.push(newChat(-2e12 + 5, secret, []));
  chats.library
    .answer("searchChats", found(-2e12 + 5))
    .answer("searchContacts", { "@type": "users", user_ids: [30] });
  model.search("anna", "chats");
  await expect.poll(() => keys("chats")).toEqual([`chat ${-2e12 + 5}`, "user 30"]);
});

it("drops what an older search finds, even when it comes last", async () => {
  const slow = new Deferred<TdObject>();
  chats.library.answer("searchChats", ({ query }) => (query === "a" ? slow.promise : found(11)));
  model.search("a", "chats");
  model.search("ab ", "chats");
  await expect.poll(() => keys("chats")).toEqual(["chat 11"]);
  slow.resolve(found(10));
  await expect.poll(() => model.isLoading("chats")).toBe(false);
  expect(keys("chats")).toEqual(["chat 11"]);

  chats.library.clearSent();
  model.search("  ", "chats");
  expect(keys("chats")).toEqual([]);
  expect(chats.library.sent).toEqual([]);
});

it("asks Telegram only for what the typing stops at, while it hasn't answered", async () => {
  const first = new Deferred<TdObject>();
  chats.library.answer("searchMessages", ({ query }) =>
    query === "t"
      ? first.promise
      : { "@type": "foundMessages", messages: [textMessage(5, 10, "a", { chat_id: 10 })] },
  );
  for (const query of ["t", "tr", "tra", "trai", "train"]) model.search(query, "posts");
  await expect.poll(() => keys("posts")).toEqual(["10:5"]);
  const queries = chats.library.requests("searchMessages").map(({ query }) => query);
  expect(queries).toEqual(["t", "t", "train", "train"]);
  first.resolve({ "@type": "foundMessages", messages: [] });
});

it("joins the messages of both lists, the newest first", async () => {
  const messages = {
    main: [textMessage(5, 10, "a", { chat_id: 10 }), textMessage(9, 11, "b", { chat_id: 11 })],
  };
  chats.library.answer("searchMessages", ({ chat_list }) => ({
    "@type": "foundMessages",
    messages:
      chat_list?.["@type"] === "chatListMain"
        ? messages.main
        : [messages.main[0], textMessage(7, 12, "c", { chat_id: 12 })],
  }));
  model.search("", "media");
  await expect.poll(() => keys("media")).toEqual(["11:9", "12:7", "10:5"]);
  expect(chats.library.requests("searchMessages")[0]).toMatchObject({
    query: "",
    filter: { "@type": "searchMessagesFilterPhotoAndVideo" },
  });
});

it("says so when Telegram can't be asked", async () => {
  model.search("x", "files");
  expect(model.isLoading("files")).toBe(true);
  await expect.poll(() => model.isLoading("files")).toBe(false);
  expect([keys("files"), model.hasFailed("files")]).toEqual([[], true]);
});

it("doesn't show what is covered in its chat", async () => {
  const photo = {
    "@type": "photo",
    sizes: [{ "@type": "photoSize", type: "x", width: 9, height: 9, photo: { "@type": "file", id: 70 } }],
  };
  const content = { "@type": "messagePhoto", photo, caption: { "@type": "formattedText", text: "" } };
  const message = (id: number, fields: object) => ({
    ...textMessage(id, 10, "", { chat_id: 10 }),
    content: { ...content, ...fields },
  });
  chats.library.answer("searchMessages", () => ({
    "@type": "foundMessages",
    messages: [message(1, {}), message(2, { has_spoiler: true }), message(3, { is_secret: true })],
  }));
  model.search("", "media");
  await expect.poll(() => keys("media")).toHaveLength(3);
  const shown = model.resultsFor("media").filter((hit) => "picture" in hit && hit.picture?.id === 70);
  expect(shown.map(({ key }) => key)).toEqual(["10:1"]);
});
