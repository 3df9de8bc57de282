/*
 * Moves old playlists and video positions from the shared preferences into those of the accounts,
 * then deletes the old entries. Playlists go by slot; positions are given away only if exactly one
 * account is open.
 */
import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";

const oldEntries = /^tovrel\.(musicPlaylist\.v1|video\.resume)\./;
/**
 * From tovrel.video.resume.-100.7 this takes "-100.7", chat and message, which becomes the key in
 * videoPositions.
 */
const oldPosition = /^tovrel\.video\.resume\.(-?\d+\.\d+)$/;

/** The program's predecessor kept each account's music among the program's own preferences, and where videos stopped. */
export async function takeOldEntries(preferences: Preferences, client: TdClient): Promise<void> {
  await client.whenStarted;
  const accounts = client.openAccounts;
  const give = (own: Preferences, key: string, value: object) => {
    // What the account already has wins over the old value.
    if (!own.containsKey(key)) remember(own, key, JSON.stringify(value));
  };
  for (const { slot, preferences: own } of accounts) {
    const playlist = preferences.getStringList(`tovrel.musicPlaylist.v1.${slot}`);
    if (playlist?.length) give(own, "musicPlaylist", playlist);
  }
  const positions = preferences.keys().flatMap((key) => {
    const message = oldPosition.exec(key)?.[1];
    const position = message && preferences.getInt(key);
    // A missing position or one of 0 is left out.
    return position ? [[message, position] as const] : [];
  });
  // Of several accounts, nobody can tell any more who watched them.
  const [only, ...others] = accounts;
  if (only && others.length === 0 && positions.length > 0)
    give(only.preferences, "videoPositions", Object.fromEntries(positions));
  // Must come last, since it also deletes what no account received.
  for (const key of preferences.keys()) if (oldEntries.test(key)) remember(preferences, key, undefined);
}
