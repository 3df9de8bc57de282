import { AppStrings } from "../../l10n/AppStrings.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { PrefsMigration } from "../../platform/PrefsMigration.ts";
import { remember } from "../../platform/remember.ts";
import { MusicTrack } from "./MusicTrack.ts";

/** The music that the user collected in one account, as it is stored. */
export class MusicPlaylist {
  private list: readonly MusicTrack[];
  private readonly key: string;

  constructor(
    private readonly preferences: Preferences,
    slot: number,
  ) {
    this.key = keyOf(slot);
    const stored = PrefsMigration.getStringList(preferences, this.key) ?? [];
    const untitled = AppStrings.t("profileDetailMusic");
    const tracks = stored.flatMap((text) => MusicTrack.fromJson(text, untitled) ?? []);
    this.list = MusicTrack.unique(tracks);
    if (this.list.length < stored.length) this.save();
  }

  /** The account is given up, and its number may go to another one. */
  static forget(preferences: Preferences, slot: number): void {
    // An empty list also covers that of an earlier version.
    if (PrefsMigration.containsKey(preferences, keyOf(slot))) remember(preferences, keyOf(slot), []);
  }

  /** Another list after each change. */
  get tracks(): readonly MusicTrack[] {
    return this.list;
  }

  set tracks(tracks: readonly MusicTrack[]) {
    this.list = MusicTrack.unique(tracks);
    this.save();
  }

  has(track: MusicTrack): boolean {
    return this.list.some((other) => MusicTrack.isSame(other, track));
  }

  /** A stored track gets the files that its message has in this run. */
  renew(found: MusicTrack): void {
    const isStored = (track: MusicTrack) => !track.music.file && MusicTrack.isSame(track, found);
    if (this.list.some(isStored)) this.tracks = this.list.map((track) => (isStored(track) ? found : track));
  }

  private save(): void {
    remember(this.preferences, this.key, this.list.map(MusicTrack.toJson));
  }
}

function keyOf(slot: number): string {
  return `zelk.musicPlaylist.v1.${slot}`;
}
