/*
 * Drives the music controller with a test client and fake sounds, from a message or stored entry
 * to the file that is heard. File names carry the client's number and the file's id, so "2-102"
 * tells the account as well as the track. The tests cover order and modes, deleted messages,
 * stored tracks, changes of account, the playlist as a queue, and when listeners are told.
 * Starting a track takes several asynchronous steps, so a test waits for `hears` before it ends a
 * track or goes on.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { openTestAccounts } from "../../app/testing/openTestAccounts.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { MusicPlayerController } from "./MusicPlayerController.ts";
import { FakeSound } from "./testing/FakeSound.ts";

const key = "account.0.musicPlaylist";
/**
 * By default song n has file n + 100, so the file heard tells which song it is.
 */
const song = (id: number, file = id + 100, chatId = 7) =>
  ChatMessage.create({ id, chatId, music: { title: `Song ${id}`, duration: 60, file: { id: file } } });
const [one, two, three] = [song(1), song(2), song(3)];
const queue = { visibleQueue: [one, two, three] };

beforeEach(() => {
  // The list is shared by all tests; sounds of an earlier one would otherwise count as heard in
  // the next.
  FakeSound.made = [];
});

async function setup(stored?: readonly object[]) {
  // The stored form is a JSON list of strings, each of them JSON again, hence the two rounds of
  // `stringify`.
  const preferences = stored && { [key]: JSON.stringify(stored.map((entry) => JSON.stringify(entry))) };
  const { client, library, platform } = await startTestClient({ preferences });
  library.answer("downloadFile", ({ file_id }, clientId) => ({
    "@type": "file",
    id: file_id,
    size: 1,
    expected_size: 1,
    local: { "@type": "localFile", path: `/${clientId}-${file_id}.mp3`, is_downloading_completed: true },
  }));
  const openAccounts = openTestAccounts(client);
  const makeSound = () => new FakeSound();
  const music = new MusicPlayerController({ client, openAccounts, makeSound });
  // The next file runs with the same media keys.
  onTestFinished(() => music.closeWidget());
  // Comparing with the whole list also shows that no second sound is heard at the same time.
  const hears = (name: string) => expect.poll(() => FakeSound.heard).toEqual([`/file/${name}.mp3`]);
  const endTrack = () => FakeSound.made.at(-1)!.end();
  return { client, library, music, hears, endTrack, preferences: platform.preferences };
}

test("plays on in order to the end, while the button leads back to the beginning", async () => {
  const { music, hears, endTrack } = await setup();
  music.play(two, queue);
  await hears("1-102");
  music.collapse();
  endTrack();
  await hears("1-103");
  expect(music.collapsed).toBe(true);
  endTrack();
  // After the last track only the button wraps around to the first, so song 3 stays current and
  // silent.
  expect([music.isPlaying, music.current?.id]).toEqual([false, 3]);
  music.next();
  await hears("1-101");
  // A step that the user asked for opens the player again, while one at the end of a track leaves
  // it collapsed, as checked above.
  expect(music.collapsed).toBe(false);
});

test("leaves out what was deleted since, and plays on after a track that was deleted while it was heard", async () => {
  const { client, library, music, hears, endTrack } = await setup();
  client.setActive(client.addSlot());
  music.play(one, queue);
  await hears("2-101");
  // The controller ignores updates with `from_cache` set, since those don't mean that a message
  // was deleted. Message 2 leaves the queue, but message 1 stays as it is being heard: its place
  // is needed to find that 3 comes next.
  const deleted = { chat_id: 7, message_ids: [1, 2], is_permanent: true, from_cache: false };
  library.push({ "@type": "updateDeleteMessages", ...deleted }, 2);
  endTrack();
  await hears("2-103");
});

test("repeats one track by itself only, and shuffles to another one always", async () => {
  const { music, hears, endTrack } = await setup();
  // One step from "sequence" leads to "repeatOne", and the second one below to "shuffle".
  music.cycleMode();
  music.play(one, { visibleQueue: [one, two] });
  await hears("1-101");
  endTrack();
  await hears("1-101");
  // Repeating holds for the end of a track; the button moves on all the same.
  music.next();
  await hears("1-102");
  music.cycleMode();
  // With two tracks in the queue there is just one other to choose, so the random choice has a
  // certain outcome.
  for (const name of ["1-101", "1-102", "1-101"]) {
    endTrack();
    await hears(name);
  }
});

test("a stored track is found by its message: the file with its old number may be anything by now", async () => {
  const entry = {
    message_id: 1,
    chat_id: 7,
    date: 5,
    source_title: null,
    file_id: 999,
    title: "Song 1",
    duration: 60,
  };
  // Four of the five entries name message 1, among them one with a file id of 0 and one with a
  // number as its title; the list shows that message once. The blank title of message 2 becomes
  // "Music".
  const { music, library, hears, preferences } = await setup([
    entry,
    entry,
    { ...entry, message_id: 2, file_id: "998", title: " " },
    { ...entry, file_id: 0 },
    { ...entry, title: 4 },
  ]);
  expect(music.playlist.map((track) => track.music.title)).toEqual(["Song 1", "Music"]);
  // Found by chat and message, although the file ids 101 and 999 differ.
  expect(music.isInPlaylist(one)).toBe(true);
  library.answer("getMessage", ({ message_id: id }) => ({
    "@type": "message",
    id,
    chat_id: 7,
    content: { "@type": "messageAudio", audio: { title: `Song ${id}`, audio: { "@type": "file", id: 5 } } },
  }));
  music.play(music.playlist[0]!);
  await hears("1-5");
  const stored = () =>
    JSON.parse(preferences.getString(key)!).map((text: string) => JSON.parse(text).file_id);
  // The found file's id 5 has replaced 999 in the stored list. The other entry keeps its id, now
  // written as a number though it was read as text.
  expect(stored()).toEqual([5, 998]);
});

test("a stored track that already plays from its message is paused in the list, not begun anew", async () => {
  const { music, hears } = await setup([{ message_id: 1, chat_id: 7, file_id: 999, title: "Song 1" }]);
  music.play(one);
  await hears("1-101");
  music.play(music.playlist[0]!);
  await expect.poll(() => music.isPlaying).toBe(false);
  // The file is still the player's current one, so it was paused and not stopped.
  expect(music.isActive({ id: 101 })).toBe(true);
});

test("a stored track whose message is gone says so and plays nothing", async () => {
  const { music } = await setup([{ message_id: 1, chat_id: 7, file_id: 999, title: "Gone" }]);
  music.play(music.playlist[0]!);
  // True at once, because the search for the message is noted before the first wait.
  expect(music.isLoading).toBe(true);
  await expect.poll(() => music.isLoading).toBe(false);
  // The track stays current under its stored title, though no sound was ever made for it.
  expect([FakeSound.made.length, music.current?.music.title]).toEqual([0, "Gone"]);
});

test("plays on with its own account's files when another one is active, and ends with its account", async () => {
  const { client, music, hears, endTrack } = await setup();
  music.addToPlaylist(one);
  music.addToPlaylist(two);
  music.play(one);
  await hears("1-101");
  const slot = client.addSlot();
  client.setActive(slot);
  // The first account's song plays on, but file 101 means nothing in the active account, and the
  // playlist shown is that account's own, still empty.
  expect([music.isActive({ id: 101 }), music.playlist.length]).toEqual([false, 0]);
  endTrack();
  await hears("1-102");
  // The same number is another file here.
  music.play(song(8, 102));
  await hears("2-102");

  music.addToPlaylist(three);
  client.setActive(0);
  client.removeSlot(slot);
  // Removing the account whose song is heard ends the music. The first account's playlist keeps
  // its two tracks, untouched by what was added in the other.
  expect([music.current, FakeSound.heard]).toEqual([null, []]);
  expect(music.playlist).toHaveLength(2);
});

test("the playlist is the queue of its tracks, and ends the current one when that leaves it", async () => {
  const { music, hears } = await setup();
  // The last of the four is a repeat and isn't added, so the list starts as 1, 2, 3.
  for (const message of [one, two, three, one]) music.addToPlaylist(message);
  const ids = () => music.playlist.map(({ id }) => id);
  // Song 3 is in the playlist, so the visible queue is passed over and the playlist is played on.
  music.play(three, { visibleQueue: [three] });
  await hears("1-103");
  // Taking out song 1 leaves 2, 3, and an index past the end puts it last: 2, 3, 1. There is no
  // entry 5, so the second call changes nothing. The queue follows the new order, which makes 1
  // the next after 3.
  music.reorderPlaylist(0, 3);
  music.reorderPlaylist(5, 0);
  expect(ids()).toEqual([2, 3, 1]);
  music.next();
  await hears("1-101");
  expect(music.togglePlaylist(one)).toBe(false);
  expect([music.current, ids()]).toEqual([null, [2, 3]]);

  music.play(one, queue);
  await hears("1-101");
  // Song 1 is no longer in the playlist and plays from the visible queue, so clearing the playlist
  // doesn't end it.
  music.clearPlaylist();
  expect([music.current?.id, ids()]).toEqual([1, []]);
});

test("tells of a change, not of every step of the position", async () => {
  const { music, hears } = await setup();
  music.play(one);
  await hears("1-101");
  // Listeners are added once the song is heard, so that the changes at its start aren't counted.
  const [told, moved] = [vi.fn(), vi.fn()];
  music.addListener(told);
  music.player.addListener(moved);
  // Each step is waited for, or several positions might be told as one.
  for (let second = 1; second <= 3; second++) {
    FakeSound.made[0]!.currentTime = second;
    await expect.poll(() => music.player.position).toBe(second);
  }
  expect([told.mock.calls.length, moved.mock.calls.length]).toEqual([0, 3]);
});
