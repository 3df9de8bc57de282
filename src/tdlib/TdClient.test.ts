import { expect, test, vi } from "vitest";
import type { TdObject } from "./TdObject.ts";
import { startTestClient } from "./testing/startTestClient.ts";

async function setup(options = {}) {
  const test = await startTestClient(options);
  const received: TdObject[] = [];
  test.client.subscribe().listen((update) => received.push(update));
  const onChange = vi.fn();
  test.client.changes.listen(onChange);
  return { ...test, received, onChange, types: () => received.map((update) => update["@type"]) };
}

const mainList = { "@type": "chatListMain" };

test("a reply reaches only the one who asked, and an error fails the request", async () => {
  const { client, library, received } = await setup();
  library
    .answer("getMe", { "@type": "user", id: 7 })
    .answer("getChat", { "@type": "error", code: 400, message: "Chat not found" })
    .answer("getOption", { "@type": "error" });
  await expect(client.query({ "@type": "getMe" })).resolves.toMatchObject({ id: 7 });
  await expect(client.query({ "@type": "getChat", chat_id: 1 })).rejects.toThrow("Chat not found");
  const unnamed = client.query({ "@type": "getOption" });
  await expect(unnamed.catch(String)).resolves.toBe("TDLib error 0: Unknown TDLib error");
  expect(received).toEqual([]);
});

test("what nobody waits for is an update of its client, and only the active account's reach subscribers", async () => {
  const { client, library, types } = await setup({ preferences: { "kestrum.accountSlots": ["0", "x"] } });
  const other = client.clientId(client.addSlot()) as number;
  library.answer("openChat", { "@type": "ok" });
  client.send({ "@type": "openChat", chat_id: 1 });
  await expect.poll(() => types()).toEqual(["ok"]);
  library.push({ "@type": "updateUser" }, other);
  library.pushText('{"@type":"updateUser"}');
  library.pushText("[1]");
  library.push({ "@type": "updateChatTitle", "@extra": "kestrum_999" });
  expect(types()).toEqual(["ok", "updateChatTitle"]);
});

test("unread counts follow the main list of every account", async () => {
  const { client, library, onChange } = await setup();
  const slot = client.addSlot();
  const other = client.clientId(slot) as number;
  const count = (type: string, list: string, unread: number, clientId = 1) =>
    library.push(
      { "@type": type, chat_list: { "@type": list }, unread_count: 99, unread_unmuted_count: unread },
      clientId,
    );
  count("updateUnreadChatCount", "chatListArchive", 5);
  count("updateUnreadChatCount", "chatListMain", 0);
  expect(onChange).not.toHaveBeenCalled();
  count("updateUnreadChatCount", "chatListMain", 3);
  count("updateUnreadMessageCount", "chatListMain", 10);
  count("updateUnreadMessageCount", "chatListMain", 4, other);
  expect(client.unreadCountsForActiveSlot()).toEqual({ chatCount: 3, messageCount: 10 });
  expect(client.unreadCountsForSlot(slot)).toEqual({ chatCount: 0, messageCount: 4 });
  expect(onChange).toHaveBeenCalledTimes(3);

  client.tellLocally({
    "@type": "zelkUnreadDelta",
    chat_list: { "@type": "chatListMain" },
    chat_id: 1,
    chat_delta: -5,
    message_delta: -2,
  });
  expect(client.unreadCountsForActiveSlot()).toEqual({ chatCount: 0, messageCount: 8 });
  client.removeSlot(slot);
  expect(client.unreadCountsForSlot(slot)).toEqual({ chatCount: 0, messageCount: 0 });
});

test("TDLib is told again how far a chat was read when it forgets it, but not when the chat was emptied", async () => {
  const { library } = await setup();
  const read = (last_read_inbox_message_id: number, unread_count: number) =>
    library.push({ "@type": "updateChatReadInbox", chat_id: 5, last_read_inbox_message_id, unread_count });
  library.push({ "@type": "updateNewChat", chat: { id: 5, last_read_inbox_message_id: 20 } });
  read(25, 2);
  read(1, 0);
  read(1, 3);
  read(25, 2);
  expect(library.requests("viewMessages")).toEqual([]);
  read(20, 7);
  read(20, 8);
  expect(library.requests("viewMessages")).toMatchObject([
    { chat_id: 5, message_ids: [25], force_read: true },
  ]);
});

test("an object that can't be read doesn't stop those after it", async () => {
  const { library, types } = await setup();
  const report = vi.spyOn(console, "error").mockImplementation(() => {});
  library.pushText('{"@type":');
  library.push({ "@type": "updateUser" });
  expect(types()).toEqual(["updateUser"]);
  expect(report).toHaveBeenCalledTimes(1);
  report.mockRestore();
});

test("when the library is lost, requests under way and later ones fail with the reason", async () => {
  const { client, library } = await setup();
  library.answer("getMe", library.never);
  const waiting = client.query({ "@type": "getMe" });
  library.lose(new Error("The library ended."));
  await expect(waiting).rejects.toThrow("The library ended.");
  await expect(client.lost).resolves.toMatchObject({ message: "The library ended." });
  await expect(client.query({ "@type": "getMe" })).rejects.toThrow("The library ended.");
});

test("who hears that an account was logged out can remove it at once", async () => {
  const { client, library } = await setup();
  const slot = client.addSlot();
  const other = client.clientId(slot) as number;
  client.changes.listen(() => {
    if (client.hasLoggedOut(slot)) client.removeSlot(slot);
  });
  library.push({ "@type": "updateUnreadChatCount", chat_list: mainList, unread_unmuted_count: 3 }, other);
  for (const name of ["LoggingOut", "Closed"]) {
    const state = { "@type": `authorizationState${name}` };
    library.push({ "@type": "updateAuthorizationState", authorization_state: state }, other);
  }
  expect(client.configuredSlots).toEqual([0]);
});

test("only a client that logged out is seen to close", async () => {
  const closing = (type: string) => ({
    "@type": "updateAuthorizationState",
    authorization_state: { "@type": `authorizationState${type}` },
  });
  const loggedOut = await setup();
  loggedOut.library.push(closing("LoggingOut"));
  loggedOut.library.push(closing("Closed"));
  expect(loggedOut.received).toHaveLength(2);

  const crashed = await setup();
  crashed.library.push(closing("Closed"));
  expect(crashed.received).toEqual([]);
  await expect(crashed.client.lost).resolves.toBeInstanceOf(Error);
});
