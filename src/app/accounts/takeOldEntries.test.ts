/*
 * Checks how takeOldEntries hands over a playlist and a video position, once with one account and
 * once with two. The old entries are there before the client starts, and the results are read
 * through the classes that use them.
 */
import { expect, it } from "vitest";
import { MusicPlaylist } from "../../media/sound/MusicPlaylist.ts";
import { MusicTrack } from "../../media/sound/MusicTrack.ts";
import { ResumePosition } from "../../media/video/player/ResumePosition.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { takeOldEntries } from "./takeOldEntries.ts";

const track = MusicTrack.toJson({
  id: 1,
  chatId: 7,
  date: 9,
  music: { title: "Song", duration: 60, file: { id: 4 } },
});

// With one account the stored 30000 comes back as 30 s. With two the position is given to neither,
// so the video starts at 0.
it.each([
  [1, 30],
  [2, 0],
])(
  "gives what the predecessor kept to its account: of %i accounts, a video goes on at %i s",
  async (count, seconds) => {
    const { client, platform } = await startTestClient({
      preferences: { "tovrel.musicPlaylist.v1.0": [track], "tovrel.video.resume.-100.7": 30_000 },
    });
    if (count > 1) client.addSlot();
    await takeOldEntries(platform.preferences, client);
    const { activeAccount: account } = client;
    // Holds for two accounts as well, as the key ends in the slot, 0.
    expect(MusicPlaylist.of(account).tracks).toMatchObject([{ id: 1, chatId: 7 }]);
    const position = new ResumePosition(account.preferences, { chatId: -100, messageId: 7 });
    expect(position.load(60)).toBe(seconds);
    expect(platform.preferences.keys().filter((key) => key.startsWith("tovrel."))).toEqual([]);
  },
);
