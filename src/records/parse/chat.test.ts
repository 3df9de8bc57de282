/*
 * Checks how raw TDLib chats and users become display values: chat-list rows, chat kinds, names,
 * last-seen texts and phone numbers. Plain literals pass through asTd, so a case can leave fields
 * out and show what the parser falls back to. The last-seen cases run on a fake clock, because
 * their wording depends on the current day.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { asTd } from "../../tdlib/testing/asTd.ts";
import { TDParse } from "../TDParse.ts";

const position = (list: string, fields: TdObject) => ({ list: { "@type": list }, ...fields });

const parse = (chat: TdObject) => TDParse.chat(asTd(chat));

it("reads a chat-list row", () => {
  const chat = parse({
    id: 5,
    title: "Ann",
    type: { "@type": "chatTypeSecret", user_id: 7 },
    unread_count: 2,
    last_message: { id: 3, date: 9, content: { "@type": "messagePhoto" } },
    positions: [
      position("chatListMain", { order: "9223372036854775807", is_pinned: 1 }),
      position("chatListFolder", { order: "5", is_pinned: true }),
      position("chatListArchive", { order: 4 }),
    ],
  });
  // The main order is the largest signed 64-bit integer, which a JavaScript number would round,
  // hence the string going in and the bigint coming out. The pin comes from the main list, where 1
  // is read as true.
  expect(chat).toMatchObject({
    title: "Ann",
    kind: "secret",
    userId: 7,
    lastMessageText: "[Image]",
    lastMessageId: 3,
    lastMessageDate: 9,
    mainOrder: 9223372036854775807n,
    archiveOrder: 4n,
    isPinned: true,
    isProxySponsored: false,
  });
  expect(chat?.lastMessage?.id).toBe(3);
});

// The pin in a folder doesn't count, since the main list and the archive alone decide. A chat from
// a proxy sponsor is pinned even though its position says false.
it("gives a bare chat neutral values, and pins a sponsored one", () => {
  expect(
    parse({ id: 5, positions: [position("chatListFolder", { order: "5", is_pinned: true })] }),
  ).toMatchObject({
    title: "—",
    kind: "unknown",
    mainOrder: 0n,
    isPinned: false,
    lastMessage: undefined,
    lastMessageText: "",
  });
  const source = { "@type": "chatSourceMtprotoProxy" };
  expect(
    parse({ id: 5, positions: [position("chatListMain", { order: "1", is_pinned: false, source })] }),
  ).toMatchObject({ isPinned: true, isProxySponsored: true });
  expect(parse({ title: "no id" })).toBeUndefined();
});

it("tells channels from groups", () => {
  const kind = (type: TdObject) => TDParse.chatKind(asTd({ type }));
  expect(kind({ "@type": "chatTypeSupergroup", is_channel: true })).toBe("channel");
  expect(kind({ "@type": "chatTypeSupergroup" })).toBe("group");
  expect(kind({ "@type": "chatTypeBasicGroup" })).toBe("group");
});

// Direction marks are removed, and a last name made of nothing else counts as missing. Line breaks
// and a long run of blank filler letters shrink to the one space between the names.
it.each<[TdObject, string]>([
  [{ first_name: "Ann", last_name: "" }, "Ann"],
  [{ first_name: "Ann", last_name: "Lee" }, "Ann Lee"],
  [{ usernames: { active_usernames: ["ann"] } }, "@ann"],
  [{ first_name: "\u202eAnn", last_name: "\u2067" }, "Ann"],
  [{ first_name: `Ann\n\n${"\u3164".repeat(40)}`, last_name: "Lee" }, "Ann Lee"],
  [{ id: 12 }, "User 12"],
])("names %j", (user, expected) => {
  expect(TDParse.userName(asTd(user))).toBe(expected);
});

describe("last seen", () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllEnvs();
  });

  // TDLib counts in seconds and Date in milliseconds, hence the division; a plain number is passed
  // on as it is.
  const status = (seen: Date | number) =>
    TDParse.userStatus(
      asTd({
        status: {
          "@type": "userStatusOffline",
          was_online: typeof seen === "number" ? seen : seen.getTime() / 1000,
        },
      }),
    );

  // Months count from zero here, so 4 is May and the clock stands at noon on 10 May 2025.
  it.each([
    ["today", new Date(2025, 4, 10, 7, 3), "Last seen today at 07:03"],
    ["yesterday", new Date(2025, 4, 9, 0, 5), "Last seen yesterday at 00:05"],
    ["this year", new Date(2025, 2, 3, 9), "Last seen 3/3"],
    ["an earlier year", new Date(2023, 11, 31, 23), "Last seen 2023/12/31"],
    ["never", 0, "Last seen unknown"],
  ])("%s", (_name, seen, expected) => {
    vi.setSystemTime(new Date(2025, 4, 10, 12));
    expect(status(seen)).toBe(expected);
  });

  // In Berlin 30 March 2025 had 23 hours, so the two midnights are less than 24 hours apart.
  // Counting whole days of 24 hours would give 0 and call it today.
  it("knows yesterday on the morning after the clocks went forward", () => {
    // Has to come before the dates are built, because they are given in local time.
    vi.stubEnv("TZ", "Europe/Berlin");
    vi.setSystemTime(new Date(2025, 2, 31, 10));
    expect(status(new Date(2025, 2, 30, 12))).toBe("Last seen yesterday at 12:00");
  });
});

it.each([
  ["+49 (30) 901-820", "+49 30 901820"],
  ["12025550143", "+1 202 555 0143"],
  ["999", "+999"],
  ["none", ""],
  [undefined, ""],
])("formats the phone number %j", (phone, expected) => {
  expect(TDParse.formatPhone(phone)).toBe(expected);
});
