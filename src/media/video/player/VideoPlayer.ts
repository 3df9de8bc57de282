import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import type { Disposable } from "../../../base/Disposable.ts";
import { LatestRun } from "../../../base/LatestRun.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import type { Account } from "../../../models/Account.ts";
import { lifecycleState } from "../../../platform/AppLifecycle.ts";
import type { Platform } from "../../../platform/Platform.ts";
import { TdFileProgress } from "../../../tdlib/files/TdFileProgress.ts";
import { type MediaKeyHolder, mediaKeys } from "../../sound/mediaKeys.ts";
import { type OpenVanishing, openVanishing } from "../../vanishing/openVanishing.ts";
import type { VideoSplitSession } from "../VideoSplitSession.ts";
import { DownloadRate } from "./DownloadRate.ts";
import { MovingElement } from "./MovingElement.ts";
import { openInElement } from "./openInElement.ts";
import { ResumePosition } from "./ResumePosition.ts";
import { type Source, type VideoFailure, VideoSource } from "./VideoSource.ts";

/** What Chromium tells beyond the standard. */
interface DecodingElement extends HTMLVideoElement {
  readonly webkitAudioDecodedByteCount?: number;
}

const fadeMs = 250;

/** Everything that the views of a player follow. */
const events = [
  "play",
  "pause",
  "ended",
  "timeupdate",
  "seeking",
  "seeked",
  "waiting",
  "canplay",
  "progress",
];

/**
 * Plays one chat's video, and goes on playing it while views come and go. It keeps to the account in which the video
 * was opened.
 */
export class VideoPlayer extends ChangeNotifier {
  readonly picture: MovingElement<HTMLVideoElement>;
  private readonly source: VideoSource;
  private readonly resume: ResumePosition;
  private readonly rate = new DownloadRate();
  private readonly progressFeed: Disposable;
  private readonly vanishing: OpenVanishing | undefined;
  private opened: Source | null = null;
  /** Each attempt to open the video; an older one must not touch anything any more. */
  private readonly opening = new LatestRun();
  private ready = false;
  /** It has played, if only for a moment. */
  private wasSeen = false;
  private soundWasSought = false;
  private problem: VideoFailure | null = null;
  private latest: TdFileProgress | undefined;
  private chosenSpeed = 1;
  private chosenVolume: number;
  /** Where a locked program left it. */
  private suspendedAt: number | null = null;
  private readonly keys: MediaKeyHolder;

  constructor(
    readonly session: VideoSplitSession,
    /** What was heard before goes on once whoever shows it tells `mediaKeys` that this is closed. */
    place: object,
    account: Pick<Account, "files" | "td">,
    platform: Pick<Platform, "streams">,
    /** The message of the video has vanished. */
    onOver = () => {},
  ) {
    super();
    this.keys = {
      kind: "film",
      place,
      isPlaying: () => this.isPlaying,
      handlers: {
        play: () => this.play(),
        pause: () => this.element.pause(),
        stop: () => this.element.pause(),
        seekto: ({ seekTime }) => this.seekTo(seekTime ?? this.position),
      },
    };
    this.vanishing = session.vanishing && openVanishing(account.td, session.vanishing, onOver);
    this.chosenVolume = session.startMuted ? 0 : 1;
    this.source = new VideoSource(session.video.id, account, platform);
    this.resume = new ResumePosition(account.td.preferences, session);
    this.picture = new MovingElement(document.createElement("video"));
    this.element.playsInline = true;
    this.element.disablePictureInPicture = true;
    this.element.disableRemotePlayback = true;
    for (const event of events) this.element.addEventListener(event, this.onChange);
    this.element.addEventListener("error", this.onError);
    this.progressFeed = account.files.progress(session.video.id).listen((progress) => {
      // That a download was ended says nothing of how much is here.
      if (progress === TdFileProgress.inactive) return;
      this.rate.add(progress);
      this.latest = progress;
      this.notifyListeners();
    });
    void this.open();
  }

  /** There is a picture; until then, and after a failure, the video's thumbnail stands in its place. */
  get isReady(): boolean {
    return this.ready;
  }

  get failure(): VideoFailure | null {
    return this.problem;
  }

  get isPlaying(): boolean {
    return this.ready && !this.element.paused && !this.element.ended;
  }

  /** It was played to its end. */
  get hasEnded(): boolean {
    return this.ready && this.element.ended;
  }

  /** It would go on if more of the file were there. */
  get isStalled(): boolean {
    const { element } = this;
    return this.ready && element.readyState < element.HAVE_FUTURE_DATA && !element.ended;
  }

  /** In seconds. */
  get position(): number {
    return this.element.currentTime;
  }

  /** In seconds; 0 while it isn't known. */
  get duration(): number {
    const { duration } = this.element;
    return Number.isFinite(duration) ? duration : (this.session.duration ?? 0);
  }

  get size(): { readonly width: number; readonly height: number } {
    return { width: this.element.videoWidth, height: this.element.videoHeight };
  }

  get speed(): number {
    return this.chosenSpeed;
  }

  /** From 0 to 1. */
  get volume(): number {
    return this.chosenVolume;
  }

  get isMuted(): boolean {
    return this.chosenVolume <= 0.01;
  }

  get progress(): TdFileProgress | undefined {
    return this.latest;
  }

  /** In bytes per second. */
  get downloadRate(): number {
    return this.rate.value;
  }

  get hasSource(): boolean {
    return this.opened !== null;
  }

  /** How much of the video can be played from its start, from 0 to 1. */
  get loadedFraction(): number {
    const { latest, duration, element } = this;
    const known = latest?.prefixFraction ?? latest?.fraction ?? 0;
    if (duration === 0) return known;
    const { buffered } = element;
    const furthest = buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;
    return Math.min(1, Math.max(known, furthest / duration, this.position / duration));
  }

  play(): void {
    if (!this.ready) return;
    this.wasSeen = true;
    // Telegram takes a video that is seen once away as soon as it hears of it.
    if (!this.session.vanishing?.isSeenOnce) this.vanishing?.seen();
    if (this.element.ended) this.element.currentTime = 0;
    if (!this.isMuted) mediaKeys.take(this.keys);
    // A pause that comes before it has begun is no failure.
    this.element.play().catch(() => this.notifyListeners());
  }

  togglePlay(): void {
    if (this.isPlaying) this.element.pause();
    else this.play();
  }

  seekTo(seconds: number): void {
    if (!this.ready) return;
    const end = this.duration || Number.POSITIVE_INFINITY;
    this.element.currentTime = Math.min(end, Math.max(0, seconds));
    this.notifyListeners();
  }

  seekBy(seconds: number): void {
    this.seekTo(this.position + seconds);
  }

  setVolume(volume: number): void {
    const wasMuted = this.isMuted;
    this.chosenVolume = Math.min(1, Math.max(0, volume));
    // Without a sound it neither ends another nor is ended by one.
    if (this.isMuted) mediaKeys.release(this.keys);
    else if (wasMuted && this.isPlaying) mediaKeys.take(this.keys);
    this.applySettings();
    this.notifyListeners();
  }

  toggleMute(): void {
    this.setVolume(this.isMuted ? 1 : 0);
  }

  /** Has no effect before there is a picture. */
  setSpeed(speed: number): void {
    if (!this.ready) return;
    this.chosenSpeed = speed;
    this.applySettings();
    this.notifyListeners();
  }

  /** Opens the video again where it failed. */
  retry(): void {
    if (this.problem) this.openAnew(this.position);
  }

  /** Nothing of the video is shown or heard until `bringBack`, not even by the desktop's media keys. */
  suspend(): void {
    if (this.suspendedAt !== null || this.isDisposed) return;
    this.storePosition();
    this.suspendedAt = this.position;
    mediaKeys.release(this.keys);
    this.opening.cancel();
    this.close();
  }

  bringBack(): void {
    if (this.suspendedAt === null || this.isDisposed) return;
    const at = this.suspendedAt;
    this.suspendedAt = null;
    this.openAnew(at, false);
  }

  override dispose(): void {
    if (this.isDisposed) return;
    this.storePosition();
    super.dispose();
    // Whoever had to leave it, or couldn't see it to its end, may open it again.
    if (this.wasSeen && !this.problem && this.suspendedAt === null) this.vanishing?.seen();
    this.vanishing?.dispose();
    this.progressFeed.dispose();
    for (const event of events) this.element.removeEventListener(event, this.onChange);
    this.element.removeEventListener("error", this.onError);
    mediaKeys.release(this.keys);
    this.opening.cancel();
    this.element.pause();
    // The view around it may still be fading away.
    setTimeout(() => {
      this.close();
      this.picture.dispose();
    }, fadeMs);
  }

  private get element(): HTMLVideoElement {
    return this.picture.element;
  }

  private openAnew(position: number, plays = true): void {
    this.soundWasSought = false;
    void this.open(position || undefined, plays);
  }

  /** From where the user stopped when no position is given. */
  private async open(position?: number, plays = true): Promise<void> {
    const isLatest = this.opening.next();
    this.close();
    this.problem = null;
    this.notifyListeners();
    const { source } = this;
    let failure: VideoFailure = "videoPlayerLoadFailed";
    for (const road of ["local", "streamed", "converted"] as const) {
      // What can't be loaded can't be converted either.
      if (road === "converted" && failure === "videoPlayerLoadFailed") break;
      const found = await source[road]();
      if (typeof found === "string") failure = found;
      else if (found) {
        const reason = await this.tryOut(found, isLatest, position, plays);
        if (!reason) return;
        failure = found.isReachable() ? reason : "videoPlayerLoadFailed";
      }
      if (!isLatest()) return;
    }
    this.fail(failure);
  }

  /** Plays this, or says why there is no picture. */
  private async tryOut(
    source: Source,
    isLatest: () => boolean,
    position?: number,
    plays = true,
  ): Promise<VideoFailure | null> {
    if (!isLatest()) {
      source.dispose();
      return null;
    }
    this.close();
    this.opened = source;
    this.notifyListeners();
    const failure = await openInElement(this.element, source.address);
    if (!isLatest()) return null;
    if (failure) {
      this.close();
      return failure;
    }
    const at = position ?? this.resume.load(this.duration);
    if (isLatest()) this.begin(at, plays);
    return null;
  }

  /** Some kinds of sound the browser leaves out without a word. */
  private async bringSound(): Promise<void> {
    this.soundWasSought = true;
    const isLatest = this.opening.watch();
    const source = await this.source.converted(true);
    if (typeof source === "string") return;
    const { position, isPlaying } = this;
    // Without the sound is better than nothing.
    if (await this.tryOut(source, isLatest, position, isPlaying)) void this.open(position, isPlaying);
  }

  private begin(position: number, plays: boolean): void {
    this.ready = true;
    this.applySettings();
    if (position > 0) this.element.currentTime = position;
    // What vanishes waits for whoever went to another window while it was loading.
    if (plays && (!this.vanishing || lifecycleState() === "resumed")) this.play();
    this.notifyListeners();
  }

  private fail(failure: VideoFailure): void {
    this.ready = false;
    this.problem = failure;
    showToast(failure);
    this.notifyListeners();
  }

  private close(): void {
    this.ready = false;
    this.element.removeAttribute("src");
    this.element.load();
    this.opened?.dispose();
    this.opened = null;
  }

  private get isSilent(): boolean {
    const { webkitAudioDecodedByteCount: sound, played } = this.element as DecodingElement;
    return sound === 0 && played.length > 0 && played.end(0) - played.start(0) > 1;
  }

  private applySettings(): void {
    const { element } = this;
    element.defaultPlaybackRate = this.chosenSpeed;
    element.playbackRate = this.chosenSpeed;
    element.volume = this.chosenVolume;
    element.muted = this.isMuted;
  }

  private storePosition(): void {
    if (this.ready) this.resume.store(this.position, this.duration);
  }

  private readonly onChange = () => {
    if (this.ready) {
      this.resume.follow(this.position, this.duration);
      if (!this.soundWasSought && this.isSilent) void this.bringSound();
    }
    this.notifyListeners();
  };

  private readonly onError = () => {
    if (this.ready) this.fail("videoPlayerLoadFailed");
  };
}
