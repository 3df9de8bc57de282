import type { updateDeleteMessages } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { reportError } from "../../base/reportError.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { Account } from "../../models/Account.ts";
import type { AppModels } from "../../models/AppModels.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { MusicPlaylist } from "./MusicPlaylist.ts";
import { MusicTrack, type TrackSource } from "./MusicTrack.ts";
import { type Sound, VoicePlayer } from "./VoicePlayer.ts";

const modes = ["sequence", "repeatOne", "shuffle"] as const;

export type MusicPlaybackMode = (typeof modes)[number];

/** A track and what comes after it, of the account that they were chosen in: file ids mean something only there. */
interface Playback {
  readonly account: Account;
  readonly current: MusicTrack;
  readonly queue: readonly MusicTrack[];
}

interface PlayOptions {
  /** What to play after it, unless it is in the playlist: then that is played on. */
  readonly visibleQueue?: readonly TrackSource[];
}

interface MusicPlayerServices extends Pick<AppModels, "client" | "openAccounts"> {
  readonly makeSound?: () => Sound;
}

/**
 * The music of the whole program: it plays on whatever page is open and whichever account is active. It tells of
 * everything but the position, which `player` tells.
 */
export class MusicPlayerController extends ChangeNotifier {
  readonly player: VoicePlayer;
  mode: MusicPlaybackMode = "sequence";
  /** Only a small tab is shown. */
  collapsed = false;
  private playback: Playback | null = null;
  /** A stored track whose message is being looked for. */
  private finding: MusicTrack | null = null;
  private playerState = "";
  private readonly openAccounts: AppModels["openAccounts"];

  constructor({ client, openAccounts, makeSound }: MusicPlayerServices) {
    super();
    this.openAccounts = openAccounts;
    const path = async (id: number) => this.playback?.account.files.path(id);
    this.player = new VoicePlayer(
      { path },
      { makeSound, metadata: () => this.metadata(), handlers: { nexttrack: () => this.next() } },
    );
    this.player.addListener(() => this.followPlayer());
    this.player.onFinished = (fileId) => this.finish(fileId);
    // Its files end with the account.
    const end = (td: TdAccount) => {
      if (this.playback?.account.td === td) this.closeWidget();
    };
    client.accountOpened.listen((td) => {
      td.resources.addCallback(() => end(td));
      td.updates.listen((update) => {
        if (update["@type"] === "updateDeleteMessages" && !update.from_cache) this.forget(td, update);
      });
    });
    openAccounts.addListener(() => this.notifyListeners());
  }

  get current(): MusicTrack | null {
    return this.playback?.current ?? null;
  }

  /** The account that the current track belongs to. */
  get account(): Account | null {
    return this.playback?.account ?? null;
  }

  /** Another account has neither its message nor its file. */
  get isOfActiveAccount(): boolean {
    return this.account === this.openAccounts.active;
  }

  get isPlaying(): boolean {
    return this.player.isPlaying;
  }

  get isLoading(): boolean {
    return this.finding !== null || this.player.isLoading;
  }

  /** What the user collected in the active account. */
  get playlist(): readonly MusicTrack[] {
    return this.activePlaylist.tracks;
  }

  /** Plays a message's music, or pauses or resumes it when it is the current track. */
  play(message: TrackSource, { visibleQueue = [] }: PlayOptions = {}): void {
    const track = MusicTrack.of(message);
    if (!track) return;
    this.collapsed = false;
    this.start(
      this.openAccounts.active,
      track,
      visibleQueue.flatMap((other) => MusicTrack.of(other) ?? []),
    );
  }

  next(): void {
    this.playAdjacent(true);
  }

  /** Pauses, resumes, or plays the current track once more. */
  toggleCurrent(): void {
    if (this.playback) void this.toggle(this.playback).catch(reportError);
  }

  cycleMode(): void {
    this.mode = modes[(modes.indexOf(this.mode) + 1) % modes.length]!;
    this.notifyListeners();
  }

  isActive(file: TdFileRef | undefined): boolean {
    return file !== undefined && file.id === this.player.currentFileId && this.isOfActiveAccount;
  }

  // The playlist of the active account

  isInPlaylist(message: TrackSource): boolean {
    const track = MusicTrack.of(message);
    return track !== undefined && this.activePlaylist.has(track);
  }

  /** False when there is nothing to add. */
  addToPlaylist(message: TrackSource): boolean {
    const track = MusicTrack.of(message);
    if (!track || this.activePlaylist.has(track)) return false;
    this.activePlaylist.tracks = [...this.playlist, track];
    this.notifyListeners();
    return true;
  }

  removeFromPlaylist(message: TrackSource): void {
    const track = MusicTrack.of(message);
    if (!track) return;
    const isOther = (other: MusicTrack) => !MusicTrack.isSame(other, track);
    this.leave(isOther, isOther);
  }

  /** True when it is in the playlist now. */
  togglePlaylist(message: TrackSource): boolean {
    if (!this.isInPlaylist(message)) return this.addToPlaylist(message);
    this.removeFromPlaylist(message);
    return false;
  }

  clearPlaylist(): void {
    const { current } = this;
    this.leave(
      () => false,
      (track) => current !== null && MusicTrack.isSame(track, current),
    );
  }

  /** `newIndex` is where the entry stands in the list as it becomes. */
  reorderPlaylist(oldIndex: number, newIndex: number): void {
    const before = this.playlist;
    const moved = before[oldIndex];
    if (!moved) return;
    const after = before.toSpliced(oldIndex, 1).toSpliced(Math.max(0, newIndex), 0, moved);
    this.activePlaylist.tracks = after;
    const { playback } = this;
    if (playback?.account === this.openAccounts.active && isSameSet(playback.queue, before)) {
      this.playback = { ...playback, queue: after };
    }
    this.notifyListeners();
  }

  // What is seen of it

  expand(): void {
    this.collapsed = false;
    this.notifyListeners();
  }

  collapse(): void {
    this.collapsed = true;
    this.notifyListeners();
  }

  /** Ends the music. */
  closeWidget(): void {
    this.playback = null;
    this.finding = null;
    this.collapsed = false;
    this.player.stop();
    this.notifyListeners();
  }

  private get activePlaylist(): MusicPlaylist {
    return MusicPlaylist.of(this.openAccounts.active.td);
  }

  /** What the playlist and the queue keep; a current track that leaves the playlist ends. */
  private leave(
    staysListed: (track: MusicTrack) => boolean,
    staysQueued: (track: MusicTrack) => boolean,
  ): void {
    const { playback, activePlaylist } = this;
    const isHere = playback?.account === this.openAccounts.active;
    const isEnded = isHere && activePlaylist.has(playback.current) && !staysListed(playback.current);
    activePlaylist.tracks = activePlaylist.tracks.filter(staysListed);
    if (isEnded) this.closeWidget();
    else if (isHere) this.playback = { ...playback, queue: playback.queue.filter(staysQueued) };
    this.notifyListeners();
  }

  /** What was deleted isn't played any more, but what is heard may end. */
  private forget(td: TdAccount, { chat_id, message_ids }: updateDeleteMessages): void {
    const { playback } = this;
    if (playback?.account.td !== td) return;
    const stays = (track: MusicTrack) =>
      track.chatId !== chat_id ||
      !message_ids.includes(track.id) ||
      MusicTrack.isSame(track, playback.current);
    this.playback = { ...playback, queue: playback.queue.filter(stays) };
  }

  private start(account: Account, current: MusicTrack, others: readonly MusicTrack[]): void {
    const playlist = MusicPlaylist.of(account.td);
    if (current.music.file) playlist.renew(current);
    const queue = playlist.has(current) ? playlist.tracks : MusicTrack.unique(others);
    // The other account's file may have the same id.
    if (account !== this.playback?.account) this.player.stop();
    this.playback = { account, current, queue: queue.length > 0 ? queue : [current] };
    this.notifyListeners();
    this.toggleCurrent();
  }

  private async toggle(playback: Playback): Promise<void> {
    const { account, current } = playback;
    if (current.music.file) {
      this.finding = null;
      return this.player.toggleAudio(current.music.file);
    }
    if (this.finding === current) return;
    this.player.stop();
    this.finding = current;
    this.notifyListeners();
    const found = await find(account, current);
    if (this.finding !== current) return;
    this.finding = null;
    if (found) {
      this.replace(account, current, found);
      await this.player.toggleAudio(found.music.file);
    } else {
      this.notifyListeners();
      showToast("fileDetailDownloadFailed");
    }
  }

  /** Wherever the stored track stands, the found one takes its place. */
  private replace(account: Account, stored: MusicTrack, found: MusicTrack): void {
    const exchange = (track: MusicTrack) => (MusicTrack.isSame(track, stored) ? found : track);
    MusicPlaylist.of(account.td).renew(found);
    const { playback } = this;
    if (playback) this.playback = { account, current: found, queue: playback.queue.map(exchange) };
    this.notifyListeners();
  }

  private playAdjacent(isWanted: boolean): void {
    const { playback } = this;
    if (!playback) return;
    const { account, current, queue } = playback;
    const isCurrent = (track: MusicTrack) => MusicTrack.isSame(track, current);
    const others = queue.filter((track) => !isCurrent(track));
    const index = queue.findIndex(isCurrent);
    const following = queue[index + 1] ?? (isWanted ? queue[0] : undefined);
    const next =
      this.mode === "shuffle" && others.length > 0
        ? others[Math.floor(Math.random() * others.length)]
        : index >= 0 && following;
    if (!next) return;
    if (isWanted) this.collapsed = false;
    this.start(account, next, queue);
  }

  private finish(fileId: number): void {
    const { playback } = this;
    if (playback?.current.music.file?.id !== fileId) return;
    if (this.mode === "repeatOne") this.toggleCurrent();
    else this.playAdjacent(false);
  }

  /** Many views listen here, and the position changes many times a second. */
  private followPlayer(): void {
    const { currentFileId, isPlaying, isLoading, duration } = this.player;
    const state = [currentFileId, isPlaying, isLoading, duration].join();
    if (state === this.playerState) return;
    this.playerState = state;
    this.notifyListeners();
  }

  private metadata(): MediaMetadataInit | undefined {
    const music = this.current?.music;
    if (!music) return undefined;
    const cover = music.cover && this.playback?.account.files.cachedAddress(music.cover.id);
    return { title: music.title, artist: music.performer, artwork: cover ? [{ src: cover }] : [] };
  }
}

function isSameSet(a: readonly MusicTrack[], b: readonly MusicTrack[]): boolean {
  return a.length === b.length && a.every((track) => b.some((other) => MusicTrack.isSame(track, other)));
}

/** The stored track with the files that it has in this run. */
async function find(
  { td }: Account,
  { id, chatId = 0, senderName }: MusicTrack,
): Promise<MusicTrack | undefined> {
  const message = await td.ask({ "@type": "getMessage", chat_id: chatId, message_id: id });
  const parsed = message && TDParse.message(message);
  return parsed && MusicTrack.of({ ...parsed, senderName });
}
