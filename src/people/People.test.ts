import { expect, test } from "vitest";
import { startTestClient } from "../tdlib/testing/startTestClient.ts";
import { People } from "./People.ts";

async function startPeople() {
  const { client, library } = await startTestClient();
  const people = new People(client.activeAccount);
  const chat = (id: number, type: object) =>
    library.push({ "@type": "updateNewChat", chat: { "@type": "chat", id, type, title: `Chat ${id}` } });
  return { people, library, chat };
}

const channel = { "@type": "chatTypeSupergroup", supergroup_id: 4 };
const group = { "@type": "chatTypeBasicGroup", basic_group_id: 4 };
const user = { "@type": "user", id: 7, first_name: "Ada", last_name: "Moreno" };

test.each([
  [group, { "@type": "chatMemberStatusMember" }, true],
  [group, { "@type": "chatMemberStatusBanned" }, false],
  [channel, { "@type": "chatMemberStatusLeft" }, false],
  [channel, { "@type": "chatMemberStatusRestricted", is_member: true }, true],
  [channel, { "@type": "chatMemberStatusRestricted", is_member: false }, false],
  [{ "@type": "chatTypePrivate", user_id: 5 }, undefined, true],
  [channel, undefined, true],
])("whether the user belongs to %o with %o: %s", async (type, status, expected) => {
  const { people, library, chat } = await startPeople();
  chat(-9, type);
  if (type === group) {
    library.push({ "@type": "updateBasicGroup", basic_group: { "@type": "basicGroup", id: 4, status } });
  } else if (status) {
    library.push({ "@type": "updateSupergroup", supergroup: { "@type": "supergroup", id: 4, status } });
  }
  expect(people.isJoined(-9)).toBe(expected);
});

test("a group and a channel with the same number stay apart, whichever of chat and group is told first", async () => {
  const { people, library, chat } = await startPeople();
  library.push({
    "@type": "updateSupergroup",
    supergroup: { "@type": "supergroup", id: 4, member_count: 900 },
  });
  chat(-1, channel);
  chat(-2, group);
  library.push({
    "@type": "updateBasicGroup",
    basic_group: { "@type": "basicGroup", id: 4, member_count: 3 },
  });
  expect([people.memberCount(-1), people.memberCount(-2)]).toEqual([900, 3]);
  library.push({
    "@type": "updateSupergroupFullInfo",
    supergroup_id: 4,
    supergroup_full_info: { "@type": "supergroupFullInfo", member_count: 905 },
  });
  expect([people.memberCount(-1), people.memberCount(-2)]).toEqual([905, 3]);
});

test("slow mode holds back members until Telegram's time, and no administrators", async () => {
  const { people, library, chat } = await startPeople();
  chat(-1, channel);
  const tell = (type: string, wait: number) => {
    const status = { "@type": type };
    const supergroup = { "@type": "supergroup", id: 4, is_slow_mode_enabled: true, status };
    library.push({ "@type": "updateSupergroup", supergroup });
    const supergroup_full_info = { "@type": "supergroupFullInfo", slow_mode_delay_expires_in: wait };
    library.push({ "@type": "updateSupergroupFullInfo", supergroup_id: 4, supergroup_full_info });
    return people.slowModeEnd(-1);
  };
  // The machine's clock is an hour behind.
  const time = Math.floor(Date.now() / 1000) + 3600;
  const value = { "@type": "optionValueInteger", value: String(time) };
  library.push({ "@type": "updateOption", name: "unix_time", value });
  const end = tell("chatMemberStatusMember", 29.4);
  expect(end - time).toBeGreaterThanOrEqual(30);
  expect(end - time).toBeLessThan(35);
  expect(tell("chatMemberStatusAdministrator", 29.4)).toBe(0);
  expect(tell("chatMemberStatusMember", 0)).toBe(0);
});

test("who watches somebody hears of their changes alone, and sees the change already made", async () => {
  const { people, library } = await startPeople();
  const heard: unknown[] = [];
  const watch = people.watch(7, ({ what }) =>
    heard.push([what, people.nameOf(7), people.person(7)?.isOnline]),
  );
  library.push({ "@type": "updateUser", user });
  library.push({ "@type": "updateUser", user: { ...user, id: 8 } });
  library.push({
    "@type": "updateUserStatus",
    user_id: 7,
    status: { "@type": "userStatusOnline", expires: 9e9 },
  });
  library.push({ "@type": "updateUser", user: { ...user, first_name: "Ida" } });
  watch.dispose();
  library.push({ "@type": "updateUser", user });
  expect(heard).toMatchObject([
    ["look", "Ada Moreno", false],
    ["status", "Ada Moreno", true],
    ["look", "Ida Moreno", expect.anything()],
  ]);
});

test("whoever watches a group's members hears of one who comes as another goes", async () => {
  const { people, library, chat } = await startPeople();
  chat(-9, group);
  let count = 0;
  people.watchMembers(-9, () => {
    count += 1;
  });
  for (const type of ["messageText", "messageChatDeleteMember", "messageChatAddMembers"])
    library.push({
      "@type": "updateNewMessage",
      message: { "@type": "message", chat_id: -9, content: { "@type": type } },
    });
  expect(count).toBe(2);
});

test("the user's own name is known however late TDLib says who that is", async () => {
  const { people, library } = await startPeople();
  library.push({ "@type": "updateUser", user });
  expect(people.me).toBeUndefined();
  library.push({
    "@type": "updateOption",
    name: "my_id",
    value: { "@type": "optionValueInteger", value: "7" },
  });
  expect(people.me?.name).toBe("Ada Moreno");
});

test("somebody of whom nothing is known still has a name", async () => {
  const { people } = await startPeople();
  expect([people.nameOf(5), people.nameOf(-5)].every((name) => name.trim() !== "")).toBe(true);
  expect(people.party(5)).toBeUndefined();
});

test.each([
  ["of a deleted account", "", { first_name: "", type: { "@type": "userTypeDeleted" } }, "Deleted account"],
  ["whose name nobody can see", "\u3164\u200b", { first_name: "\u3164\u200b" }, "User 7"],
  ["with a name in symbols", "✿", { first_name: "✿" }, "✿"],
])("the chat of somebody %s has a name", async (_, title, fields, name) => {
  const { people, library, chat } = await startPeople();
  const names = () => [people.nameOf(7), people.chat(7)?.name];
  const change = { "@type": "updateUser", user: { "@type": "user", id: 7, ...fields } };
  library.push(change);
  chat(7, { "@type": "chatTypePrivate", user_id: 7 });
  library.push({ "@type": "updateChatTitle", chat_id: 7, title });
  expect(names()).toEqual([name, name]);
  // The title comes first when somebody changes it only now.
  library.push({ "@type": "updateUser", user });
  library.push({ "@type": "updateChatTitle", chat_id: 7, title });
  library.push(change);
  expect(names()).toEqual([name, name]);
});
