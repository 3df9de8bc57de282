import { Reader } from "../../base/Reader.ts";
import { reportError } from "../../base/reportError.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { StoredValue } from "../../platform/StoredValue.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { MusicTrack } from "./MusicTrack.ts";

/** The music that the user collected in one account. */
export class MusicPlaylist {
  static readonly of = perAccount((td: TdAccount) => new MusicPlaylist(td));

  private readonly stored: StoredValue<readonly MusicTrack[]>;

  private constructor(td: TdAccount) {
    this.stored = new StoredValue<readonly MusicTrack[]>(td.preferences, "musicPlaylist", read, (tracks) =>
      tracks.map(MusicTrack.toJson),
    );
  }

  /** Another list after each change. */
  get tracks(): readonly MusicTrack[] {
    return this.stored.value;
  }

  set tracks(tracks: readonly MusicTrack[]) {
    this.stored.set(MusicTrack.unique(tracks)).catch(reportError);
  }

  has(track: MusicTrack): boolean {
    return this.tracks.some((other) => MusicTrack.isSame(other, track));
  }

  /** A stored track gets the files that its message has in this run. */
  renew(found: MusicTrack): void {
    const isStored = (track: MusicTrack) => !track.music.file && MusicTrack.isSame(track, found);
    if (this.tracks.some(isStored))
      this.tracks = this.tracks.map((track) => (isStored(track) ? found : track));
  }
}

function read(stored: unknown = []): readonly MusicTrack[] {
  const untitled = AppStrings.t("profileDetailMusic");
  const texts = Reader.list(Reader.text)(stored);
  return MusicTrack.unique(texts.flatMap((text) => MusicTrack.fromJson(text, untitled) ?? []));
}
