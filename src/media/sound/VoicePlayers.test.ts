import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { installPlatform } from "../../platform/Platform.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { mediaKeys } from "./mediaKeys.ts";
import { FakeSound } from "./testing/FakeSound.ts";
import type { VoicePlayer } from "./VoicePlayer.ts";
import { VoicePlayers } from "./VoicePlayers.ts";

beforeEach(() => {
  FakeSound.made = [];
  vi.stubGlobal("Audio", FakeSound);
});
afterEach(() => {
  vi.useRealTimers();
  FakeSound.isSlow = false;
  mediaKeys.keepSecret(false);
  // The media keys would stay theirs in the next file.
  for (const players of opened.splice(0)) players.dispose();
  vi.unstubAllGlobals();
});

const opened: VoicePlayers[] = [];
const once = { isSeenOnce: true };
const file = { id: 7 };

/** A chat whose notes are played; `told` has what their senders hear of it. */
function openChat({ isGhost = false } = {}) {
  const told: number[] = [];
  const td = { ask: async ({ message_id }: { message_id: number }) => void told.push(message_id) };
  const files = { path: async (id: number) => (id === file.id ? "/7.ogg" : undefined) };
  const players = new VoicePlayers({ td, files } as never);
  opened.push(players);
  const note = (id: number, more: Partial<ChatMessage> = once) =>
    players.of(id, ChatMessage.create({ id, ...more }), { suppressReadReceipts: isGhost });
  return { told, players, note };
}

/** The conversation's messages; those in `gone` were deleted. */
class Messages extends ChangeNotifier {
  readonly gone = new Set<number>();
  message = () => undefined;
  wasDeleted = (id: number) => this.gone.has(id);
  rowKey = (id: number) => id;
}

const begin = (player: VoicePlayer) => player.toggleVoice(file);
const end = () => FakeSound.made.at(-1)!.end();
/** Also converted it can't be played. */
const fail = async (player: VoicePlayer) => {
  installPlatform(createTestPlatform({ invoke: () => null }));
  FakeSound.made.at(-1)!.dispatchEvent(new Event("error"));
  await expect.poll(() => player.currentFileId).toBeUndefined();
};

test.each<[string, boolean, (player: VoicePlayer) => unknown]>([
  ["it ended", true, end],
  ["the chat is left while it plays", true, () => {}],
  ["the chat is left after a pause", true, begin],
  ["it broke off", false, fail],
  ["the program was locked, and opened for a stranger", false, () => mediaKeys.keepSecret(true)],
])("of what can be heard once its sender hears when %s: %s", async (_, isTold, act) => {
  const { told, players, note } = openChat();
  await begin(note(1));
  expect(told).toEqual([]);
  await act(note(1));
  players.dispose();
  expect(told).toEqual(isTold ? [1] : []);
});

test("what was still loading when the chat was left can be heard later", async () => {
  const { told, players, note } = openChat();
  FakeSound.isSlow = true;
  await begin(note(1));
  players.dispose();
  expect(told).toEqual([]);
});

test("it plays on when another layout draws the conversation anew", async () => {
  vi.useFakeTimers();
  const { told, players, note } = openChat();
  const close = players.open(new Messages());
  await begin(note(1));
  close();
  const closeAgain = players.open(new Messages());
  vi.advanceTimersByTime(1000);
  expect([note(1).isPlaying, told]).toEqual([true, []]);
  closeAgain();
  vi.advanceTimersByTime(1000);
  expect(told).toEqual([1]);
});

test("a note ends with its message, also out of sight", async () => {
  const { players, note } = openChat();
  const messages = new Messages();
  const close = players.open(messages);
  const player = note(1, {});
  await begin(player);
  messages.notifyListeners();
  expect(player.isPlaying).toBe(true);
  messages.gone.add(1);
  messages.notifyListeners();
  expect(player.isPlaying).toBe(false);
  close();
});

test("what can be heard once sounds alone, and waits while the program is locked", async () => {
  const { note } = openChat();
  const [first, second] = [note(1), note(2, {})];
  await begin(first);
  await begin(second);
  expect([first.isPlaying, second.isPlaying]).toEqual([false, true]);
  await begin(first);
  expect([first.isPlaying, second.isPlaying]).toEqual([true, false]);
  mediaKeys.keepSecret(true);
  expect(first.isPlaying).toBe(false);
});

test.each<[string, Partial<ChatMessage>, boolean, boolean]>([
  ["an ordinary one", {}, false, true],
  ["an ordinary one in ghost mode", {}, true, false],
  ["one that goes some seconds later in ghost mode", { secondsOpen: 10 }, true, true],
  ["one's own", { isOutgoing: true }, false, false],
])("of other voice notes their sender hears when they begin: %s", async (_, fields, isGhost, isTold) => {
  const { told, note } = openChat({ isGhost });
  FakeSound.isSlow = true;
  await begin(note(1, fields));
  expect(told).toEqual([]);
  FakeSound.made.at(-1)!.dispatchEvent(new Event("playing"));
  expect(told).toEqual(isTold ? [1] : []);
});
