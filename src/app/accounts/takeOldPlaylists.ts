import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";

const oldEntries = /^tovrel\.(musicPlaylist\.v1|video\.resume)\./;

/** The program's predecessor kept each account's music among the program's own preferences, and where videos stopped. */
export async function takeOldPlaylists(preferences: Preferences, client: TdClient): Promise<void> {
  await client.whenStarted;
  for (const { slot, preferences: own } of client.openAccounts) {
    const playlist = preferences.getStringList(`tovrel.musicPlaylist.v1.${slot}`);
    if (playlist?.length && !own.containsKey("musicPlaylist"))
      remember(own, "musicPlaylist", JSON.stringify(playlist));
  }
  for (const key of preferences.keys()) if (oldEntries.test(key)) remember(preferences, key, undefined);
}
