/*
 * Checks that takeOldPlaylists moves a playlist to the account of its slot and leaves no old key
 * behind.
 */
import { expect, it } from "vitest";
import { MusicPlaylist } from "../../media/sound/MusicPlaylist.ts";
import { MusicTrack } from "../../media/sound/MusicTrack.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { takeOldPlaylists } from "./takeOldPlaylists.ts";

it("gives the predecessor's playlist to its account", async () => {
  const { client, platform } = await startTestClient();
  const track = MusicTrack.toJson({
    id: 1,
    chatId: 7,
    date: 9,
    music: { title: "Song", duration: 60, file: { id: 4 } },
  });
  // The 0 at the end is the slot of the only account; the list must be stored before the call that
  // reads it.
  await platform.preferences.set("tovrel.musicPlaylist.v1.0", [track]);
  await takeOldPlaylists(platform.preferences, client);
  expect(MusicPlaylist.of(client.activeAccount).tracks).toMatchObject([{ id: 1, chatId: 7 }]);
  expect(platform.preferences.keys().filter((key) => key.startsWith("tovrel."))).toEqual([]);
});
