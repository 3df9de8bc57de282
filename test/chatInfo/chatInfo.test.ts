import { afterEach, beforeEach, expect, it } from "vitest";
import { ChatInfoViewModel } from "../../src/chatInfo/model/ChatInfoViewModel.ts";
import { quiet, SimulatedAccount } from "../chat/SimulatedAccount.ts";

let account: SimulatedAccount;
let model: ChatInfoViewModel;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});
afterEach(() => {
  model.dispose();
  account.close();
});

async function open(title: string): Promise<void> {
  model = new ChatInfoViewModel(account.chatId(title), "Given", account.account);
  model.connect();
  await quiet();
}

it("knows the chat before anything is loaded, and follows it", async () => {
  const chat_id = account.chatId("Canal Street 14");
  model = new ChatInfoViewModel(chat_id, "Given", account.account);
  expect(model).toMatchObject({ title: "Canal Street 14", isGroupOrChannel: true, memberCount: 34 });
  expect(model.ownRights).toMatchObject({ canManageChat: true, canInviteUsers: true });
  model.connect();
  await quiet();
  const { items } = model.members;
  expect(items.length).toBeGreaterThan(5);

  const gone = items[2]!;
  const member_id = { "@type": "messageSenderUser", user_id: gone } as const;
  await account.client.query({ "@type": "banChatMember", chat_id, member_id });
  await account.client.query({ "@type": "setChatTitle", chat_id, title: "Canal Street 15" });
  await quiet();
  expect(model).toMatchObject({ title: "Canal Street 15", memberCount: 33 });
  // The next one moves up.
  const others = items.filter((id) => id !== gone);
  await expect.poll(() => model.members.items.slice(0, -1)).toEqual(others);
  expect(model.members.items).toHaveLength(items.length);
});

it.each([
  [
    "Slow Kitchen",
    { canClearHistory: false, canSeeMembers: false, ownRights: { isMember: true, canInviteUsers: false } },
  ],
  ["Slow Hikers", { canClearHistory: false, canSeeMembers: true, canSetAutoDelete: false }],
  ["Transit app", { canClearHistory: true, canSeeMembers: true, canSetAutoDelete: false }],
  ["Ben Okafor", { canClearHistory: true, canSetAutoDelete: true, isGroupOrChannel: false }],
  ["Elif Yıldız", { canClearHistory: false, canSetAutoDelete: false, isSecret: true }],
  ["Mara Lindqvist", { title: "Saved Messages", canClearHistory: true, canSetAutoDelete: false }],
])("offers for %s what Telegram allows", async (title, expected) => {
  await open(title);
  expect(model).toMatchObject(expected);
});

it("tells an owner who comes next, and lets them go", async () => {
  await open("Canal Street 14");
  const { partings } = account.account.chats;
  expect((await partings.leavingQuestion(model.summary!)).message).toContain(
    "Rosa Márquez becomes its owner",
  );
  const conversation = await account.open("Canal Street 14");
  await partings.leave(model.chatId);
  await quiet();
  expect(model.ownRights.isMember).toBe(false);
  expect(conversation).toMatchObject({ isMember: false, canJoin: true });
});

it("asks about leaving although nobody says who comes next", async () => {
  await open("Canal Street 14");
  account.refuse("getChatOwnerAfterLeaving");
  const { message } = await account.account.chats.partings.leavingQuestion(model.summary!);
  expect(message).toContain("you need an invitation");
});
