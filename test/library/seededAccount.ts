import { readFileSync, writeFileSync } from "node:fs";
import { Binlog } from "../../host/tdlib/binlog/Binlog.ts";
import { encodeTlString } from "../../host/tdlib/binlog/tlString.ts";
import { importSessionString } from "../../host/tdlib/sessionStrings.ts";
import { encodeSessionString } from "../../protocol/sessionString.ts";
import { int32, int64 } from "../telegram/scheme/tlValues.ts";

interface SeededUser {
  readonly id: number;
  readonly firstName: string;
  readonly lastName: string;
  readonly username: string;
  readonly phone: string;
  readonly isContact?: boolean;
  readonly isBot?: boolean;
}

/** Whom the signed-in library knows, as if Telegram had told it. Its user owns the groups. */
export const seeded = {
  me: { id: 777000123, firstName: "Mara", lastName: "Owner", username: "maraowner", phone: "15550001" },
  anna: {
    id: 1001,
    firstName: "Anna",
    lastName: "Berg",
    username: "annaberg",
    phone: "15550002",
    isContact: true,
  },
  boris: { id: 1002, firstName: "Boris", lastName: "Lund", username: "borislund", phone: "15550003" },
  bot: { id: 1003, firstName: "Helper", lastName: "Robot", username: "helper_bot", phone: "", isBot: true },
  group: { id: 2001, title: "Hiking", memberCount: 5 },
  supergroup: { id: 3001, title: "City news talk", username: "citytalk", memberCount: 77 },
  channel: { id: 3002, title: "City news", username: "citynews", memberCount: 1234 },
} as const;

/** An invented login key: no server knows it. */
export const authKey = Uint8Array.from({ length: 256 }, (_, index) => (index * 7 + 1) % 256);

export const sessionString = encodeSessionString({
  dcId: 2,
  apiId: 12345,
  userId: seeded.me.id,
  authKey,
  isBot: false,
});

/** Types of the events by which the library remembers users and groups, and their format's version. */
const userType = 2;
const basicGroupType = 3;
const supergroupType = 4;
const formatVersion = 60;

const longAgo = 1_700_000_000;

/** A database file that the library opens as signed in. */
export function writeSeededDatabase(file: string): void {
  importSessionString(sessionString, file);
  editDatabase(file, (binlog) => {
    const users: SeededUser[] = [seeded.me, seeded.anna, seeded.boris, seeded.bot];
    for (const user of users) binlog.add(userType, encodeUser(user));
    const { group, supergroup, channel } = seeded;
    binlog.add(basicGroupType, encodeBasicGroup(group));
    binlog.add(supergroupType, encodeSupergroup(supergroup, false));
    binlog.add(supergroupType, encodeSupergroup(channel, true));
  });
}

/**
 * Makes the library believe that it has the whole chat list from the server. It forgets this at the
 * very first start, so that must be over.
 */
export function markChatListsComplete(file: string, chatCount: number): void {
  editDatabase(file, (binlog) => {
    for (const [list, count] of [chatCount, 0].entries()) {
      binlog.set(`last_server_dialog_date${list}`, "0 0");
      binlog.set(`pinned_dialog_ids${list}`, "");
      binlog.set(`unread_message_count${list}`, "0 0");
      binlog.set(`unread_dialog_count${list}`, `${count} 0 0 0 ${count} 0`);
    }
  });
}

function editDatabase(file: string, edit: (binlog: Binlog) => void): void {
  const binlog = Binlog.parse(readFileSync(file));
  edit(binlog);
  writeFileSync(file, binlog.encode());
}

function encodeUser(user: SeededUser): Buffer {
  const isContact = user.isContact === true;
  const isBot = user.isBot === true;
  return Buffer.concat([
    int32(formatVersion),
    int64(user.id),
    flags({ 0: true, 3: isBot, 8: true, 9: true, 13: true, 18: true, 19: isContact, 20: isContact }),
    flags({}),
    encodeTlString(user.firstName),
    encodeTlString(user.lastName),
    encodeTlString(user.username),
    encodeTlString(user.phone),
    int64(user.id * 7), // access hash
    int32(longAgo), // last online
    ...(isBot ? [int32(1)] : []), // version of the bot's description
  ]);
}

function encodeBasicGroup(group: { id: number; title: string; memberCount: number }): Buffer {
  return Buffer.concat([
    int32(formatVersion),
    int64(group.id),
    flags({ 6: true, 8: true }),
    encodeTlString(group.title),
    int32(group.memberCount),
    int32(longAgo),
    int64(0), // the supergroup that it became
    int32(1), // version of the member list
    int64(owner),
    int64(everyPermission),
  ]);
}

function encodeSupergroup(
  group: { id: number; title: string; username: string; memberCount: number },
  isChannel: boolean,
): Buffer {
  return Buffer.concat([
    int32(formatVersion),
    int64(group.id),
    flags({ 7: !isChannel, 10: true, 12: true, 13: true }),
    int64(owner),
    int64(group.id * 7), // access hash
    encodeTlString(group.title),
    encodeTlString(group.username),
    int32(longAgo),
    int32(group.memberCount),
  ]);
}

/** The user is a member (bit 27) and of the first kind, the owner. */
const owner = 1 << 27;
const everyPermission = 0x1ffffff;

function flags(bits: Readonly<Record<number, boolean>>): Buffer {
  return int32(
    Object.entries(bits).reduce((sum, [bit, isSet]) => (isSet ? sum | (1 << Number(bit)) : sum), 0),
  );
}
