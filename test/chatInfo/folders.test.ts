import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Deferred } from "../../src/base/Deferred.ts";
import { ChatFolderMembership } from "../../src/chatInfo/folders/ChatFolderMembership.ts";
import { quiet, SimulatedAccount } from "../chat/SimulatedAccount.ts";

let account: SimulatedAccount;
let model: ChatFolderMembership;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});
afterEach(() => {
  model.dispose();
  account.close();
});

async function open(title: string): Promise<void> {
  model = new ChatFolderMembership(account.chatId(title), account.account);
  void model.load();
  await quiet();
}
const holding = () => model.folders.filter(({ hasChat }) => hasChat).map(({ title }) => title);
async function folderOf(id: number) {
  const answer = await account.client.query({ "@type": "getChatFolder", chat_folder_id: id });
  return { ...answer, "@extra": undefined };
}

it("keeps a chat out that the folder would take in by itself, and changes nothing else", async () => {
  await open("Slow Hikers");
  const before = await folderOf(3);
  const chatId = account.chatId("Slow Hikers");
  expect(holding()).toEqual(["Groups", "Unread"]);

  await model.setMember(3, false);
  expect(await folderOf(3)).toEqual({ ...before, excluded_chat_ids: [chatId] });
  await model.setMember(3, true);
  expect(await folderOf(3)).toEqual(before);
  await quiet();
  expect(holding()).toEqual(["Groups", "Unread"]);
});

it("leaves the folder of unread chats as it was when a read chat was put in and taken out again", async () => {
  await open("Oscar Nyström");
  const { folderId = 0 } = account.account.chats.filters.find(({ title }) => title === "Unread")!;
  const before = await folderOf(folderId);
  expect(holding()).not.toContain("Unread");
  await model.setMember(folderId, true);
  expect(holding()).toContain("Unread");
  await model.setMember(folderId, false);
  expect(await folderOf(folderId)).toEqual(before);
});

it("takes out a chat that is pinned in the folder", async () => {
  await open("Lindqvists");
  const chatId = account.chatId("Lindqvists");
  const folder = { ...(await folderOf(2)), included_chat_ids: [5], pinned_chat_ids: [chatId], color_id: 4 };
  await account.client.query({ "@type": "editChatFolder", chat_folder_id: 2, folder });
  await quiet();
  expect(holding()).toContain("Family");
  await model.setMember(2, false);
  await quiet();
  expect(holding()).not.toContain("Family");
  expect((await folderOf(2)).color_id).toBe(4);
});

it("lists a new folder with the chat in it, and goes back when Telegram refuses a change", async () => {
  await open("Slow Hikers");
  await model.create("Walks");
  await quiet();
  expect(holding()).toContain("Walks");
  account.refuse("editChatFolder");
  const change = model.setMember(2, true);
  expect(holding()).toContain("Family");
  const { chats } = account.account;
  const isListed = () => chats.list(2).some(({ title }) => title === "Slow Hikers");
  chats.publish();
  expect(isListed()).toBe(true);
  await expect(change).rejects.toThrow("REFUSED");
  expect(holding()).not.toContain("Family");
  chats.publish();
  expect(isListed()).toBe(false);
});

it("keeps a folder in which one chat takes the place of all others without a line", async () => {
  await open("Oscar Nyström");
  await model.create("Walks");
  await quiet();
  const { folderId = 0 } = account.account.chats.filters.find(({ title }) => title === "Walks")!;
  const line = new Deferred<void>();
  vi.spyOn(account.account.td, "whenUpToDate").mockReturnValue(line.promise);
  const put = (title: string, isMember: boolean) =>
    ChatFolderMembership.of(account.account, account.chatId(title)).setMember(folderId, isMember);
  const changes = [
    put("Ben Okafor", true),
    put("Oscar Nyström", false),
    put("Slow Hikers", true),
    put("Ben Okafor", false),
  ];
  line.resolve();
  await Promise.all(changes);
  expect((await folderOf(folderId)).included_chat_ids).toEqual([account.chatId("Slow Hikers")]);
});
