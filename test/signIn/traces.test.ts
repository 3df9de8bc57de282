/*
 * Checks that nothing an account leaves behind reaches the next person, and that accounts side by
 * side stay apart. leaveTraces writes to eight stores, and tracesOf reads the same eight in a
 * fixed order, to be compared with a full and an empty list. The machine keeps a history of its
 * disk, so the first test can start again from the states it passed through, as if the program had
 * been stopped there.
 */
import { expect, it, vi } from "vitest";
import { openTestAccounts } from "../../src/app/testing/openTestAccounts.ts";
import { ChatOutbox } from "../../src/chat/model/outbox/ChatOutbox.ts";
import { ReplyDraft } from "../../src/chat/replies/ReplyDraft.ts";
import { MusicPlaylist } from "../../src/media/sound/MusicPlaylist.ts";
import { ResumePosition } from "../../src/media/video/player/ResumePosition.ts";
import type { Account } from "../../src/models/Account.ts";
import { platform } from "../../src/platform/Platform.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { ReadLaterItem } from "../../src/readLater/ReadLaterItem.ts";
import { ChatMessage } from "../../src/records/ChatMessage.ts";
import { AppLockController } from "../../src/settings/protection/AppLockController.ts";
import { resetAppLock } from "../../src/settings/protection/resetAppLock.ts";
import { DailySummaryStore } from "../../src/summary/DailySummaryStore.ts";
import { SummaryCache } from "../../src/summary/SummaryCache.ts";
import { SummaryResult } from "../../src/summary/SummaryResult.ts";
import { Machine } from "./Machine.ts";

vi.mock("../../src/base/debugLog.ts", () => ({ debugLog: () => {} }));

const [anna, boris] = ["12025550101", "12025550102"] as const;
/**
 * One source for both put and get: the cached summary is found again only under the same chat,
 * message and range.
 */
const source = { chatId: 7, anchorMessageId: 1, range: "hours24" } as const;
const message = ChatMessage.create({ id: 1, chatId: 7, date: 9, text: "Login code: 12345" });

/**
 * A file that the refused photo below refers to. It lies outside the stores, so the first test
 * looks for it on the disk by itself.
 */
const picked = "/tmp/upload-x1/trip.jpg";
const photo = { "@type": "inputPhoto", photo: { "@type": "inputFileLocal", path: picked } } as const;
const content = { "@type": "inputMessagePhoto", photo } as const;

/** Everything that the program remembers for an account. */
async function leaveTraces(account: Account): Promise<void> {
  const { td, readLater, newPost } = account;
  newPost.change({ text: "A secret" });
  ReplyDraft.of(td, 7, 1).text = "A secret";
  // Taken in as already refused, so it stays in the outbox instead of being sent.
  ChatOutbox.of(account, 7).take({ parts: [{ content }], stars: 0, date: 9, state: "refused" });
  MusicPlaylist.of(td).tracks = [{ ...message, music: { title: "Song", duration: 60, file: { id: 4 } } }];
  SummaryCache.of(td).put(source, SummaryResult.parse("A secret"));
  new ResumePosition(td.preferences, { chatId: 7, messageId: 1 }).store(30, 60);
  await DailySummaryStore.of(td).setEnabled(7, true);
  await readLater.add(ReadLaterItem.fromMessage(7, "Telegram", message));
}

/**
 * The order has to match the two lists below, as they are compared place by place.
 */
const tracesOf = (account: Account, { td, readLater, newPost } = account) => [
  newPost.text,
  ReplyDraft.of(td, 7, 1).text,
  ChatOutbox.of(account, 7).entries.length,
  MusicPlaylist.of(td).tracks.length,
  SummaryCache.of(td).get(source)?.raw,
  new ResumePosition(td.preferences, { chatId: 7, messageId: 1 }).load(60),
  DailySummaryStore.of(td).enabledChatIds.length,
  readLater.items.length,
];
/**
 * The 30 is the position stored for a film of 60 seconds; without a stored one, load gives 0.
 */
const all = ["A secret", "A secret", 1, 1, "A secret", 30, 1, 1];
const none = ["", "", 0, 0, undefined, 0, 0, 0];

// Three ways for an account to go. The last resets the app lock, which takes the machine itself
// for its models.
it.each<[string, (machine: Machine) => Promise<void>]>([
  ["a log-out", ({ accounts, auth }) => accounts.logOutAccount(accounts.activeSlot, auth)],
  ["the account's removal", ({ accounts, auth }) => accounts.removeAccount(accounts.activeSlot, auth)],
  ['"Forgot PIN?"', (machine) => resetAppLock(new AppLockController(new SnapshotPreferences()), machine)],
])("after %s, even one cut short, the next person finds nothing of the first", async (_, leave) => {
  const machine = await Machine.start();
  const accounts = openTestAccounts(machine.client);
  await machine.signIn(anna);
  const first = accounts.active;
  await leaveTraces(first);
  expect(tracesOf(first)).toEqual(all);
  await platform().files.write(picked, "A secret");
  // Marks where the history stood before leaving, so that the states of the sign-in and of the
  // writing aren't tried.
  const start = machine.history.length;
  // Not awaited until the callback below is added, so that it is there while the account is still
  // being taken down.
  const leaving = leave(machine);
  // Its requests end after it, and keep what they couldn't deliver.
  first.td.resources.addCallback(() => void leaveTraces(first));
  await leaving;
  // Writes once more after the end: an account that is gone must not bring its entries back.
  await leaveTraces(first);
  machine.kill();

  // Starting a machine is slow, so states with equal preferences count as one. A later disk
  // replaces an earlier one under the same key, so the last of them is tried.
  const disks = new Map(machine.history.slice(start).map((disk) => [JSON.stringify(disk.preferences), disk]));
  for (const disk of disks.values()) {
    const again = await Machine.start(disk);
    // If the log-out was cut short so early that the first account is still signed in, there is no
    // next person yet and nothing to compare.
    if (again.auth.step.kind !== "ready") {
      await again.signIn(boris);
      expect(tracesOf(openTestAccounts(again.client).active)).toEqual(none);
    }
    again.kill();
  }
  // The last state is looked at directly too, as an entry could remain that no store reads any
  // more.
  expect(Object.keys(machine.disk.preferences).filter((key) => key.startsWith("account."))).toEqual([]);
  expect(Object.keys(machine.disk.files)).not.toContain(picked);
});

it("two accounts know nothing of each other, and one keeps its own when the other goes", async () => {
  const machine = await Machine.start();
  const accounts = openTestAccounts(machine.client);
  await machine.signIn(anna);
  const first = accounts.active;
  await leaveTraces(first);
  machine.accounts.addAccount(machine.auth);
  await machine.signIn(boris);
  expect(tracesOf(accounts.active)).toEqual(none);
  await machine.accounts.logOutAccount(machine.accounts.activeSlot, machine.auth);
  // The very same object and not a new one for the same account, so whoever holds it can go on
  // using it.
  expect(accounts.active).toBe(first);
  machine.kill();
  // What the first account kept must come from the disk and not only from memory.
  const again = await Machine.start(machine.disk);
  expect(tracesOf(openTestAccounts(again.client).active)).toEqual(all);
  again.kill();
});
