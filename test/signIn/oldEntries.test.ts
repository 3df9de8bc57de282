import { expect, it, vi } from "vitest";
import type { message } from "../../protocol/generated/td.ts";
import { settleOldEntries } from "../../src/app/accounts/settleOldEntries.ts";
import { openTestAccounts } from "../../src/app/testing/openTestAccounts.ts";
import { ChatOutbox } from "../../src/chat/model/sending/ChatOutbox.ts";
import { MusicPlaylist } from "../../src/media/sound/MusicPlaylist.ts";
import { MusicTrack } from "../../src/media/sound/MusicTrack.ts";
import type { Account } from "../../src/models/Account.ts";
import { takeOldWords } from "../../src/platform/host/takeOldWords.ts";
import { platform } from "../../src/platform/Platform.ts";
import { ReadLaterItem } from "../../src/readLater/ReadLaterItem.ts";
import { ChatMessage } from "../../src/records/ChatMessage.ts";
import { DailySummaryStore } from "../../src/summary/DailySummaryStore.ts";
import { Machine } from "./Machine.ts";

vi.mock("../../src/base/debugLog.ts", () => ({ debugLog: () => {} }));

const track = MusicTrack.toJson({
  id: 1,
  chatId: 7,
  date: 9,
  music: { title: "Song", duration: 60, file: { id: 4 } },
});

/** A message that only this account has. */
async function writeTo({ td }: Account, chat_id: number): Promise<ReadLaterItem> {
  const text = { "@type": "formattedText", text: "Mine", entities: [] } as const;
  // The chat has to be known to the library before a message can go to it. A private chat has the
  // same id as its user, which is why chat_id serves as user_id here.
  await td.query({ "@type": "createPrivateChat", user_id: chat_id, force: false });
  const input_message_content = { "@type": "inputMessageText", text } as const;
  // Listening begins before the message is sent, or its success could go by unheard. The id and
  // date are taken from this update because the answer to sendMessage only carries a temporary id.
  const sent = new Promise<message>((resolve) => {
    td.updates.listen((update) => {
      if (update["@type"] === "updateMessageSendSucceeded") resolve(update.message);
    });
  });
  await td.query({ "@type": "sendMessage", chat_id, input_message_content });
  const { id, date } = await sent;
  return ReadLaterItem.fromMessage(chat_id, "Saved", ChatMessage.create({ id, date, text: "Mine" }));
}

it("gives what earlier versions kept for all to the account that it can only be from, and deletes the rest", async () => {
  const machine = await Machine.start();
  const accounts = openTestAccounts(machine.client);
  await machine.signIn("12025550101");
  // Has to be read before the next account is added, as accounts.active follows the account in
  // use.
  const first = accounts.active;
  machine.accounts.addAccount(machine.auth);
  await machine.signIn("12025550102");
  const second = accounts.active;
  const [anna, boris] = [first, second].map(({ people }) => people.myId) as [number, number];
  const mine = await writeTo(first, anna);
  // The same message under a chat that neither account is expected to claim, so it must end in no
  // list.
  const gone = { ...mine, chatId: 404 };
  // The chat belongs to the second account but the date is 1 instead of the one it was sent at.
  // Its read-later list must stay empty all the same.
  const anothers = { ...(await writeTo(second, boris)), date: 1 };

  const { preferences } = platform();
  const old = {
    "zelk.readLater.items": JSON.stringify([anothers, { ...mine, read: true }, gone]),
    "zelk.musicPlaylist.v1.0": [track],
    "summary.daily.v1": JSON.stringify({ "1:-7": { enabled: true, lastSent: "2025-10-22" } }),
    "summary.cache.v2": "{}",
    miniapp_allowed_bot_5: true,
    "zelk.video.resume.7.1": 30_000,
    brandColor: 1,
  };
  for (const [key, value] of Object.entries(old)) await preferences.set(key, value);
  // The two functions sit on the prototype, so Object.keys gives just the entries, as with a real
  // Storage. They reach the entries through the variable, which is set by the time they are
  // called.
  const browser: Storage = Object.assign(
    Object.create({
      getItem: (key: string) => browser[key],
      removeItem: (key: string) => delete browser[key],
    }),
    {
      [`unsentPost:${anna}:0`]: '{"text":"Half a post"}',
      [`refusedMessages:${boris}:7/2`]: '[{"contents":[],"stars":0,"reason":"Too long"}]',
      "unsentPost:99:0": '{"text":"A stranger\'s"}',
      look: "dark",
    },
  );
  takeOldWords(preferences, browser);
  await settleOldEntries(preferences, machine.client, accounts);

  const found = (account: Account, { td, readLater, newPost } = account) => [
    readLater.items.map(({ messageId, read }) => [messageId, read]),
    newPost.text,
    ChatOutbox.of(account, 7).entries.map(({ reason }) => reason),
    MusicPlaylist.of(td).tracks.length,
    DailySummaryStore.of(td).configFor(-7).lastSent,
  ];
  // The read mark has to survive the move: the first account gets its own message with read still
  // true.
  expect(found(first)).toEqual([[[mine.messageId, true]], "Half a post", [], 1, undefined]);
  // The summary entry "1:-7" ends here, as chat -7 of the second account.
  expect(found(second)).toEqual([[], "", ["Too long"], 0, "2025-10-22"]);
  // Keys that begin with "account." or "kestrum." are left out, so what remains is the one setting
  // that belongs to no account.
  expect(preferences.keys().filter((key) => !/^(account|kestrum)\./.test(key))).toEqual(["brandColor"]);
  expect(Object.keys(browser)).toEqual(["look"]);
  machine.kill();
});
