import { beforeEach, expect, it } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import {
  archive,
  newChat,
  position,
  privateWith,
  startChats,
  textMessage,
  user,
} from "../store/testing/startChats.ts";
import { messageLook } from "./messageLook.ts";
import type { SearchTab } from "./SearchTab.ts";
import { SearchViewModel } from "./SearchViewModel.ts";

let chats: Awaited<ReturnType<typeof startChats>>;
let model: SearchViewModel;
const found = (...chat_ids: readonly number[]) => ({ "@type": "chats", chat_ids });
const keys = (tab: SearchTab) => model.found(tab).items.map((hit) => hit.key);
const isLoading = (tab: SearchTab) => model.found(tab).state === "loading";
const hasFailed = (tab: SearchTab) => model.found(tab).state === "failed";

beforeEach(async () => {
  chats = await startChats();
  for (const id of [10, 11, 12]) chats.library.push(newChat(id, privateWith(id), []));
  model = new SearchViewModel(chats.accounts.active);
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
  await expect.poll(() => isLoading("chats")).toBe(false);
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

it("finds the user's own chat, the archive and people by the names that the program shows", async () => {
  chats.library.push(user(1, "Mara"));
  chats.library.push(user(21, "José", { is_contact: true }));
  chats.library.push(newChat(1, privateWith(1), [position(9)], { title: "Mara" }));
  chats.library.push(newChat(20, privateWith(20), [position(8)], { title: "Lima Łukasz" }));
  chats.library.push(newChat(22, privateWith(22), [position(7, archive)], { title: "Diana" }));
  chats.library
    .answer("getContacts", { "@type": "users", user_ids: [21] })
    .answer("searchChats", ({ query }) => found(...(query === "lukasz" ? [20] : [])))
    .answer("searchContacts", { "@type": "users", user_ids: [] })
    .answer("searchChatsOnServer", found())
    .answer("searchPublicChats", found());
  const finds = async (text: string) => {
    model.search(text, "chats");
    await expect.poll(() => isLoading("chats")).toBe(false);
    return [...keys("chats"), ...(hasFailed("chats") ? ["and perhaps more"] : [])];
  };
  expect(await finds("saved")).toEqual(["chat 1"]);
  expect(await finds("mara")).toEqual(["chat 1"]);
  expect(await finds("assistant")).toEqual(["archive"]);
  expect(await finds("lukasz")).toEqual(["chat 20"]);
  expect(await finds("jose")).toEqual(["user 21"]);
  expect(await finds("nobody")).toEqual([]);
  chats.library.answer("searchChatsOnServer", { "@type": "error", code: 500, message: "Timeout" });
  expect(await finds("lukasz lima")).toEqual(["chat 20", "and perhaps more"]);
});

it("goes on to find whoever is new or has another name, and drops a chat that the user leaves", async () => {
  const open = (id: number, title: string) =>
    chats.library.push(newChat(id, privateWith(id), [position(id)], { title }));
  open(20, "Lima");
  open(21, "Pia");
  model.search("lim", "chats");
  await expect.poll(() => isLoading("chats")).toBe(false);
  expect(keys("chats")).toEqual(["chat 20"]);
  open(22, "Limor");
  await expect.poll(() => keys("chats")).toEqual(["chat 20", "chat 22"]);
  chats.library.push({ "@type": "updateChatTitle", chat_id: 21, title: "Pia Lim" });
  await expect.poll(() => keys("chats")).toEqual(["chat 20", "chat 22", "chat 21"]);
  chats.library.push({ "@type": "updateChatPosition", chat_id: 20, position: position(0) });
  await expect.poll(() => keys("chats")).toEqual(["chat 22", "chat 21"]);
});

it("drops what an older search finds, even when it comes last", async () => {
  const slow = new Deferred<TdObject>();
  chats.library.answer("searchChats", ({ query }) => (query === "a" ? slow.promise : found(11)));
  model.search("a", "chats");
  model.search("ab ", "chats");
  await expect.poll(() => keys("chats")).toEqual(["chat 11"]);
  slow.resolve(found(10));
  await expect.poll(() => isLoading("chats")).toBe(false);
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

it("shows no words that others have changed or deleted since, also in messages that come later", async () => {
  const messageIn = (list: string, id: number) => textMessage(id, 10, `${list} ${id}`, { chat_id: 10 });
  chats.library.answer("searchMessages", ({ chat_list, offset }) => {
    const isMain = (chat_list as TdObject)["@type"] === "chatListMain";
    const ids = isMain ? (offset ? [] : [9, 8]) : offset ? [] : [7, 3];
    const messages = ids.map((id) => messageIn(isMain ? "main" : "archive", id));
    return { "@type": "foundMessages", messages, next_offset: isMain && !offset ? "more" : "" };
  });
  chats.library.answer("searchSecretMessages", { "@type": "foundMessages", messages: [], next_offset: "" });
  model.search("a", "posts");
  const titles = () => model.found("posts").items.map((hit) => hit.kind === "message" && hit.message.text);
  await expect.poll(titles).toEqual(["main 9", "main 8"]);
  const { content } = textMessage(9, 10, "better", {});
  chats.library.push({ "@type": "updateMessageContent", chat_id: 10, message_id: 9, new_content: content });
  const deleted = { chat_id: 10, is_permanent: true, from_cache: false };
  chats.library.push({ "@type": "updateDeleteMessages", ...deleted, message_ids: [8, 3] });
  await expect.poll(titles).toEqual(["better"]);
  void model.found("posts").loadMore();
  await expect.poll(titles).toEqual(["better", "archive 7"]);
});

it("leaves out what somebody says who is blocked meanwhile, and goes on to what follows", async () => {
  chats.library.answer("searchMessages", ({ chat_list, offset }) => {
    const isMain = chat_list?.["@type"] === "chatListMain";
    const senders = { 9: 11, 8: 11, 7: 12, 3: 11, 2: 12 };
    const ids = isMain ? (offset ? [3, 2] : [9, 8]) : offset ? [] : [7];
    const messages = ids.map((id) =>
      textMessage(id, senders[id as keyof typeof senders], "a", { chat_id: -10 }),
    );
    return { "@type": "foundMessages", messages, next_offset: isMain && !offset ? "more" : "" };
  });
  model.search("a", "posts");
  await expect.poll(() => keys("posts")).toEqual(["-10:9", "-10:8"]);
  const block_list = { "@type": "blockListMain" };
  chats.library.push({ "@type": "updateChatBlockList", chat_id: 11, block_list });
  expect(keys("posts")).toEqual([]);
  await expect.poll(() => keys("posts")).toEqual(["-10:7", "-10:2"]);
});

it("goes on to older messages and to secret ones, in their order, and asks again for what couldn't be had", async () => {
  const page = (next_offset: string, ...ids: number[]) => ({
    "@type": "foundMessages",
    messages: ids.map((id) => textMessage(id, 10, "a", { chat_id: 10 })),
    next_offset,
  });
  chats.library
    .answer("searchMessages", ({ chat_list, offset }) => {
      if (chat_list?.["@type"] !== "chatListMain") return page("");
      return offset === "" ? page("older", 90, 80) : page("", 40, 30);
    })
    .answer("searchSecretMessages", page("", 85, 50));
  model.search("a", "posts");
  await expect.poll(() => keys("posts")).toEqual(["10:90", "10:85", "10:80"]);
  void model.found("posts").loadMore();
  await expect.poll(() => keys("posts").slice(3)).toEqual(["10:50", "10:40", "10:30"]);

  chats.library.answer("searchSecretMessages", { "@type": "error", code: 500, message: "Busy" });
  model.search("a", "posts");
  await expect.poll(() => hasFailed("posts")).toBe(true);
  expect(keys("posts")).toEqual(["10:90", "10:80"]);
  chats.library.answer("searchSecretMessages", page("", 50));
  void model.found("posts").retry();
  await expect.poll(() => keys("posts").slice(2)).toEqual(["10:50", "10:40", "10:30"]);
});

it("asks for no more than the next page when the first ones couldn't be had", async () => {
  const page = (next: number, ...messages: object[]) => ({
    "@type": "foundMessages",
    messages,
    next_offset: next > 0 ? `${next}` : "",
  });
  chats.library.answer("searchSecretMessages", page(0));
  model.search("a", "posts");
  await expect.poll(() => hasFailed("posts")).toBe(true);
  chats.library.clearSent();
  chats.library.answer("searchMessages", ({ chat_list, offset }) => {
    const id = Number(offset || 90);
    const isMain = chat_list?.["@type"] === "chatListMain";
    return isMain ? page(id - 1, textMessage(id, 10, "a", { chat_id: 10 })) : page(0);
  });
  void model.found("posts").retry();
  await expect.poll(() => keys("posts")).toEqual(["10:90"]);
  await expect.poll(() => isLoading("posts")).toBe(false);
  expect(chats.library.requests("searchMessages")).toHaveLength(2);
});

it("leaves no gap when much was said during a break", async () => {
  const said = { main: [90, 80, 70, 60, 50], archive: [75, 55] };
  chats.library
    .answer("searchMessages", ({ chat_list, offset }) => {
      const ids = said[chat_list?.["@type"] === "chatListMain" ? "main" : "archive"];
      const end = Number(offset) + 2;
      const messages = ids.slice(end - 2, end).map((id) => textMessage(id, 10, "a", { chat_id: 10 }));
      return { "@type": "foundMessages", messages, next_offset: end < ids.length ? `${end}` : "" };
    })
    .answer("searchSecretMessages", { "@type": "foundMessages", messages: [], next_offset: "" });
  model.search("a", "posts");
  await expect.poll(() => keys("posts")).toEqual(["10:90", "10:80"]);
  void model.found("posts").loadMore();
  await expect.poll(() => keys("posts")).toHaveLength(5);
  said.main.unshift(99, 98, 97, 96, 95);
  chats.library.push({ "@type": "updateChatLastMessage", chat_id: 10, positions: [] });
  chats.library.push({ "@type": "updateNewMessage", message: textMessage(99, 10, "a", { chat_id: 10 }) });
  await expect
    .poll(() => keys("posts"), { timeout: 5000 })
    .toEqual([99, 98, 97, 96, 95, 90, 80, 75, 70, 60, 55, 50].map((id) => `10:${id}`));
});

it("says so when Telegram can't be asked", async () => {
  model.search("x", "files");
  expect(isLoading("files")).toBe(true);
  await expect.poll(() => isLoading("files")).toBe(false);
  expect([keys("files"), hasFailed("files")]).toEqual([[], true]);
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
  const shown = model
    .found("media")
    .items.filter((hit) => hit.kind === "message" && messageLook(hit.message, undefined).picture?.id === 70);
  expect(shown.map(({ key }) => key)).toEqual(["10:1"]);
});
