import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { installPlatform } from "../../platform/Platform.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { mediaKeys } from "./mediaKeys.ts";
import { FakeSound } from "./testing/FakeSound.ts";
import { VoicePlayer } from "./VoicePlayer.ts";

beforeEach(() => {
  FakeSound.made = [];
  vi.useFakeTimers();
});
afterEach(() => {
  player?.dispose();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

let player: VoicePlayer | undefined;
const makeSound = () => new FakeSound();
const [a, b] = [{ id: 1 }, { id: 2 }];

function setup(path = async (id: number): Promise<string | undefined> => `/${id}.ogg`) {
  player = new VoicePlayer({ path }, { makeSound });
  return player;
}

test("plays, pauses, goes on where it was, and begins anew once it ended", async () => {
  const player = setup();
  const finished = vi.fn();
  player.onFinished = finished;
  await player.toggleVoice(a);
  const sound = FakeSound.made[0]!;
  sound.currentTime = 3.4;
  vi.advanceTimersByTime(60);
  await player.toggleVoice(a);
  expect(player).toMatchObject({ isPlaying: false, position: 3.4, currentFileId: 1 });
  await player.toggleVoice(a);
  expect([FakeSound.made.length, player.isPlaying]).toEqual([1, true]);

  sound.end();
  expect(player).toMatchObject({ isPlaying: false, position: 0, currentFileId: 1 });
  expect(finished.mock.calls).toEqual([[1]]);
  await player.toggleVoice(a);
  expect([FakeSound.made.length, FakeSound.heard]).toEqual([2, ["/file/1.ogg"]]);
});

test("only the last of several wishes is heard, whichever file arrives last", async () => {
  const files = new Map([a, b].map(({ id }) => [id, new Deferred<string>()]));
  const player = setup((id) => files.get(id)!.promise);
  const wishes = [player.toggleVoice(a), player.toggleVoice(b)];
  expect(player).toMatchObject({ isLoading: true, currentFileId: 2 });
  files.get(2)!.resolve("/2.ogg");
  files.get(1)!.resolve("/1.ogg");
  await Promise.all(wishes);
  expect([FakeSound.made.length, FakeSound.heard]).toEqual([1, ["/file/2.ogg"]]);
});

test.each(["dispose", "stop"] as const)(
  "a player that gets %s while its file is fetched stays silent",
  async (end) => {
    const file = new Deferred<string>();
    const player = setup(() => file.promise);
    const toggled = player.toggleVoice(a);
    player[end]();
    file.resolve("/1.ogg");
    await toggled;
    expect(FakeSound.made).toEqual([]);
    expect(player).toMatchObject({ isPlaying: false, isLoading: false });
  },
);

test("a file that can't be had, or played even when it is converted, is said so, and is the current one no more", async () => {
  installPlatform(createTestPlatform({ invoke: (_, __, path) => String(path).replace("amr", "flac") }));
  const player = setup(async (id) => (id === 1 ? undefined : "/2.amr"));
  const before = appOverlay.toasts.length;
  await player.toggleVoice(a);
  expect(player).toMatchObject({ isLoading: false, currentFileId: undefined });
  await player.toggleVoice(b);
  FakeSound.made[0]!.dispatchEvent(new Event("error"));
  await vi.waitFor(() => expect(FakeSound.heard).toEqual(["/file/2.flac"]));
  FakeSound.made[1]!.dispatchEvent(new Event("error"));
  expect(player).toMatchObject({ isPlaying: false, currentFileId: undefined });
  expect(appOverlay.toasts.slice(before).map(({ text }) => text)).toEqual([
    "Download failed",
    "This sound can't be played",
  ]);
});

test.each([
  [0.5, 5],
  [1.4, 10],
  [-0.2, 0],
])("a position in a note that doesn't play is only shown: %d", async (fraction, position) => {
  const player = setup();
  player.seekFraction(10, fraction);
  expect([player.position, FakeSound.made.length]).toEqual([position, 0]);
  await player.toggleVoice(a);
  expect(player.position).toBe(0);
});

test("the media keys belong to what began last, and never tell a name while the program is locked", async () => {
  const handlers = new Map<string, (() => void) | null>();
  const mediaSession = {
    metadata: null as { title: string } | null,
    setActionHandler: (action: string, handler: (() => void) | null) => handlers.set(action, handler),
  };
  vi.stubGlobal("navigator", { mediaSession });
  vi.stubGlobal("MediaMetadata", Object);
  const path = async (id: number) => `/${id}.ogg`;
  const music = new VoicePlayer({ path }, { makeSound, metadata: () => ({ title: "Slow Ferry" }) });
  const note = setup();
  await music.toggleAudio(a);
  expect(mediaSession.metadata?.title).toBe("Slow Ferry");
  await note.toggleVoice(b);
  expect(mediaSession.metadata).toBeNull();
  handlers.get("pause")?.();
  expect([music.isPlaying, note.isPlaying]).toEqual([false, false]);
  note.stop();
  expect(mediaSession.metadata?.title).toBe("Slow Ferry");

  mediaKeys.keepSecret(true);
  expect(mediaSession.metadata).toBeNull();
  handlers.get("pause")?.();
  expect(music.isPlaying).toBe(false);
  mediaKeys.keepSecret(false);
  music.dispose();
  expect([mediaSession.metadata, handlers.get("pause")]).toEqual([null, null]);
});

test("what was said to the user only ends while the program is locked, but music begins", async () => {
  const handlers = new Map<string, MediaSessionActionHandler>();
  const mediaSession = { setActionHandler: handlers.set.bind(handlers) };
  vi.stubGlobal("navigator", { mediaSession });
  vi.stubGlobal("MediaMetadata", Object);
  const press = (action: MediaSessionAction) => handlers.get(action)!({ action, seekTime: 0 });
  const note = setup();
  await note.toggleVoice(a);
  const sound = FakeSound.made[0]!;
  sound.currentTime = 3;
  mediaKeys.keepSecret(true);
  press("seekto");
  expect([note.isPlaying, sound.currentTime]).toEqual([true, 3]);
  press("pause");
  press("play");
  expect(note.isPlaying).toBe(false);
  await note.toggleVoice(b);
  expect(note.isPlaying).toBe(false);

  const music = new VoicePlayer({ path: async () => "/3.ogg" }, { makeSound, metadata: () => ({}) });
  await music.toggleAudio(a);
  await note.toggleVoice(b);
  expect([music.isPlaying, note.isPlaying]).toEqual([true, false]);
  press("pause");
  expect(music.isPlaying).toBe(false);
  music.dispose();
  mediaKeys.keepSecret(false);
});

test("one thing is heard at a time: what began last", async () => {
  const [music, note] = [setup(), new VoicePlayer({ path: async () => "/note.ogg" }, { makeSound })];
  const pause = vi.fn();
  const film = { kind: "film", isPlaying: () => false, handlers: { pause } } as const;
  await music.toggleAudio(a);
  await note.toggleVoice(b);
  expect([music.isPlaying, note.isPlaying]).toEqual([false, true]);
  mediaKeys.take(film);
  expect([music.isPlaying, note.isPlaying, pause.mock.calls.length]).toEqual([false, false, 0]);
  await note.toggleVoice(b);
  expect([music.isPlaying, note.isPlaying, pause.mock.calls.length]).toEqual([false, true, 1]);
  mediaKeys.release(film);
  note.dispose();
});

describe("music and what is said in between", () => {
  const music = () => {
    const metadata = () => ({ title: "Slow Ferry" });
    const path = async () => "/music.mp3";
    player = new VoicePlayer({ path }, { makeSound, metadata });
    return player;
  };
  const note = (path = async () => "/note.ogg") => new VoicePlayer({ path }, { makeSound });
  const end = () => FakeSound.made.find((sound) => !sound.isPaused)!.end();

  test("it goes on after the last of several notes", async () => {
    const [song, first, second] = [music(), note(), note()];
    await song.toggleAudio(a);
    await first.toggleVoice(b);
    await second.toggleVoice(b);
    expect(FakeSound.heard).toEqual(["/file/note.ogg"]);
    end();
    expect(FakeSound.heard).toEqual(["/file/music.mp3"]);
    await first.toggleVoice(b);
    first.dispose();
    expect(FakeSound.heard).toEqual(["/file/music.mp3"]);
  });

  test("it goes on after a call, but not after what its user has ended", async () => {
    const [song, said] = [music(), note()];
    await song.toggleAudio(a);
    const call = {};
    mediaKeys.keepQuiet(call, true);
    expect(FakeSound.heard).toEqual([]);
    mediaKeys.keepQuiet(call, false);
    expect(song.isPlaying).toBe(true);

    await said.toggleVoice(b);
    await said.toggleVoice(b);
    said.dispose();
    expect(song.isPlaying).toBe(false);

    // Much later they hear another one.
    await song.toggleAudio(a);
    const [first, second] = [note(), note()];
    await first.toggleVoice(b);
    await first.toggleVoice(b);
    await second.toggleVoice(b);
    end();
    expect(FakeSound.heard).toEqual([]);

    await song.toggleAudio(a);
    await song.toggleAudio(a);
    mediaKeys.keepQuiet(call, true);
    mediaKeys.keepQuiet(call, false);
    expect(song.isPlaying).toBe(false);
  });

  test("it goes on after a call that ended a recording", async () => {
    const song = music();
    await song.toggleAudio(a);
    const [call, recording] = [{}, {}];
    mediaKeys.keepQuiet(recording, true);
    mediaKeys.keepQuiet(call, true);
    mediaKeys.keepQuiet(recording, false);
    await Promise.resolve();
    expect(FakeSound.heard).toEqual([]);
    mediaKeys.keepQuiet(call, false);
    expect(song.isPlaying).toBe(true);
  });

  test("after a call the note goes on, and then the music; at once if the note is gone", async () => {
    const [song, said, call] = [music(), note(), {}];
    await song.toggleAudio(a);
    await said.toggleVoice(b);
    mediaKeys.keepQuiet(call, true);
    expect(FakeSound.heard).toEqual([]);
    mediaKeys.keepQuiet(call, false);
    expect(FakeSound.heard).toEqual(["/file/note.ogg"]);
    end();
    expect(FakeSound.heard).toEqual(["/file/music.mp3"]);

    await said.toggleVoice(b);
    mediaKeys.keepQuiet(call, true);
    said.dispose();
    mediaKeys.keepQuiet(call, false);
    expect(FakeSound.heard).toEqual(["/file/music.mp3"]);
  });

  test.each([
    ["it waits until its listener closes the place where one film follows the other", true],
    ["it stays silent when that closes by itself, long after they left", false],
  ])("%s", async (_, isThere) => {
    vi.stubGlobal("document", { hasFocus: () => isThere });
    const [song, place] = [music(), {}];
    await song.toggleAudio(a);
    let isPlaying = true;
    const pause = () => {
      isPlaying = false;
    };
    for (let count = 0; count < 2; count++) {
      const film = { kind: "film", place, isPlaying: () => isPlaying, handlers: { pause } } as const;
      mediaKeys.take(film);
      if (count === 0) mediaKeys.release(film);
      expect(song.isPlaying).toBe(false);
    }
    mediaKeys.closePlace(place);
    expect([isPlaying, song.isPlaying]).toEqual([false, isThere]);
  });

  test("what was chosen last is heard, though an older choice arrives later", async () => {
    const file = new Deferred<string>();
    const [slow, quick, song] = [note(() => file.promise), note(), music()];
    const wish = slow.toggleVoice(b);
    await quick.toggleVoice(b);
    file.resolve("/slow.ogg");
    await wish;
    expect([FakeSound.heard, slow.isLoading]).toEqual([["/file/note.ogg"], false]);

    await song.toggleAudio(a);
    await quick.toggleVoice(b);
    const next = new Deferred<string>();
    const later = note(() => next.promise);
    const wishForLater = later.toggleVoice(b);
    end();
    expect(FakeSound.heard).toEqual([]);
    next.resolve("/later.ogg");
    await wishForLater;
    end();
    expect(FakeSound.heard).toEqual(["/file/music.mp3"]);
  });
});

test("a second tap on a file that is still fetched means that nobody wants it any more", async () => {
  const file = new Deferred<string>();
  const player = setup(() => file.promise);
  const wishes = [player.toggleVoice(a), player.toggleVoice(a)];
  file.resolve("/1.ogg");
  await Promise.all(wishes);
  expect([player.isLoading, FakeSound.made.length]).toEqual([false, 0]);
  await player.toggleVoice(a);
  expect(player.isPlaying).toBe(true);
});

test("stays silent while a microphone is open, also when its file arrives only then", async () => {
  const file = new Deferred<string>();
  const player = setup(() => file.promise);
  const wish = player.toggleVoice(a);
  const [call, recording] = [{}, {}];
  mediaKeys.keepQuiet(call, true);
  mediaKeys.keepQuiet(recording, true);
  mediaKeys.keepQuiet(recording, false);
  file.resolve("/1.ogg");
  await wish;
  expect([player.isPlaying, FakeSound.heard]).toEqual([false, []]);
  mediaKeys.keepQuiet(call, false);
  await player.toggleVoice(a);
  expect(player.isPlaying).toBe(true);
});
