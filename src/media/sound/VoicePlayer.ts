import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { fileAddress } from "../../platform/fileAddress.ts";
import { platform } from "../../platform/Platform.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import type { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";
import { type MediaKeyHolder, mediaKeys } from "./mediaKeys.ts";

const progressMs = 60;

/** What makes a file heard; tests have one of their own. */
export type Sound = Pick<
  HTMLAudioElement,
  "addEventListener" | "currentTime" | "duration" | "load" | "pause" | "play" | "removeAttribute" | "src"
>;

/**
 * Plays one sound file at a time for its owner, and tells views how far it is. Views that show more than the
 * position read the rest with a selector: the position changes many times a second.
 */
export class VoicePlayer extends ChangeNotifier {
  /** The file that is being fetched, plays, is paused or ended. */
  currentFileId: number | undefined;
  isPlaying = false;
  /** The current file is being fetched. */
  isLoading = false;
  /** Seconds. */
  position = 0;
  /** Seconds; 0 until the file is open. */
  duration = 0;
  /** A file was played to its end. */
  onFinished: ((fileId: number) => void) | undefined;
  /** The listener begins to hear a file. */
  onBegun: (() => void) | undefined;
  /** What the listener heard something of has ended, or they left it. A file that fails only breaks off. */
  onOver: (() => void) | undefined;

  /** What the media keys do to it. */
  readonly keys: MediaKeyHolder;
  private readonly makeSound: () => Sound;
  /** There while the current file plays or is paused. */
  private sound: Sound | undefined;
  /** Whoever waited for a file finds another number here when something else was wanted meanwhile. */
  private wish = 0;
  /** Something of the current file was heard. */
  private isBegun = false;
  private ticker: ReturnType<typeof setInterval> | undefined;

  constructor(
    private readonly files: Pick<TdFileCenter, "path">,
    {
      handlers,
      makeSound = () => new Audio(),
      ...holder
    }: Partial<MediaKeyHolder> & { makeSound?: () => Sound } = {},
  ) {
    super();
    this.makeSound = makeSound;
    this.keys = {
      kind: holder.metadata ? "music" : "voice",
      isPlaying: () => this.isPlaying,
      ...holder,
      handlers: {
        play: () => this.resume(),
        pause: () => this.pause(),
        stop: () => this.stop(),
        seekto: ({ seekTime }) => this.seek(seekTime ?? 0),
        ...handlers,
      },
    };
  }

  /** Plays a voice note; pauses or resumes it when it is the current file. */
  toggleVoice(file: TdFileRef | undefined): Promise<void> {
    return this.toggle(file);
  }

  /** The same for a piece of music. */
  toggleAudio(file: TdFileRef | undefined): Promise<void> {
    return this.toggle(file);
  }

  /** The fallback, in seconds, stands for a duration that isn't known yet. */
  seekFraction(fallbackDuration: number, fraction: number): void {
    this.seek((this.duration || fallbackDuration) * Math.min(1, Math.max(0, fraction)));
  }

  pause(): void {
    this.sound?.pause();
  }

  /** Forgets the current file. */
  stop(): void {
    this.begin(undefined);
    mediaKeys.release(this.keys);
    this.notifyListeners();
    this.end();
  }

  override dispose(): void {
    super.dispose();
    // Nobody asked for silence.
    if (this.isPlaying) mediaKeys.end(this.keys);
    this.stop();
  }

  private async toggle(file: TdFileRef | undefined): Promise<void> {
    if (!file || this.isDisposed) return;
    if (this.sound && file.id === this.currentFileId) {
      if (this.isPlaying) this.pause();
      else this.resume();
      return;
    }
    // Whoever taps again doesn't want it any more.
    if (this.isLoading && file.id === this.currentFileId) return this.stop();
    this.begin(file.id);
    this.end();
    mediaKeys.want(this.keys);
    this.isLoading = true;
    this.notifyListeners();
    const { wish } = this;
    const path = await this.files.path(file.id);
    if (wish !== this.wish) return;
    this.isLoading = false;
    if (path !== undefined) {
      this.start(path);
      return;
    }
    this.fail("fileDetailDownloadFailed");
  }

  /** The browser doesn't know every format. */
  private async convert(path: string): Promise<void> {
    this.begin(this.currentFileId);
    this.isLoading = true;
    this.notifyListeners();
    const { wish } = this;
    const converted = await platform()
      .channels["zelk/sounds"].convert(path)
      .catch(() => null);
    if (wish !== this.wish) return;
    this.isLoading = false;
    if (converted !== null) this.start(converted, true);
    else this.fail("soundCannotPlay");
  }

  private fail(reason: AnyKey): void {
    this.isBegun = false;
    mediaKeys.end(this.keys);
    this.stop();
    showToast(reason);
  }

  private begin(fileId: number | undefined): void {
    this.wish += 1;
    this.close();
    this.currentFileId = fileId;
    this.isLoading = false;
    this.duration = 0;
  }

  private start(path: string, isConverted = false): void {
    if (!mediaKeys.isWanted(this.keys)) {
      this.stop();
      return;
    }
    const sound = this.makeSound();
    // The keys and the browser itself can start and stop it too.
    const listen = (event: keyof HTMLMediaElementEventMap, run: () => void) =>
      sound.addEventListener(event, () => {
        if (this.sound === sound) run();
      });
    listen("play", () => this.follow(true));
    listen("pause", () => this.follow(false));
    listen("playing", () => {
      if (this.isBegun) return;
      this.isBegun = true;
      this.onBegun?.();
    });
    listen("durationchange", () => {
      if (!Number.isFinite(sound.duration)) return;
      this.duration = sound.duration;
      this.notifyListeners();
    });
    listen("ended", () => this.finish());
    listen("error", () => {
      if (isConverted) this.fail("soundCannotPlay");
      else void this.convert(path);
    });
    sound.src = fileAddress(path);
    this.sound = sound;
    this.resume();
  }

  private resume(): void {
    if (!this.sound) return;
    this.follow(true);
    mediaKeys.take(this.keys);
    // A file that can't be played tells it with an event; a pause that overtakes the start is no failure.
    this.sound.play().catch((error: Error) => {
      if (error.name === "NotAllowedError") this.follow(false);
    });
  }

  /** The current file stays, so that views still show it as such. */
  private finish(): void {
    const { currentFileId } = this;
    this.close();
    mediaKeys.end(this.keys);
    this.notifyListeners();
    if (currentFileId !== undefined) this.onFinished?.(currentFileId);
    this.end();
  }

  private end(): void {
    if (!this.isBegun) return;
    this.isBegun = false;
    this.onOver?.();
  }

  private close(): void {
    const { sound } = this;
    this.sound = undefined;
    sound?.pause();
    // Else the browser keeps it, and the desktop goes on showing it.
    sound?.removeAttribute("src");
    sound?.load();
    this.position = 0;
    this.setPlaying(false);
  }

  private follow(isPlaying: boolean): void {
    if (isPlaying === this.isPlaying) return;
    this.setPlaying(isPlaying);
    this.notifyListeners();
  }

  private setPlaying(isPlaying: boolean): void {
    this.isPlaying = isPlaying;
    clearInterval(this.ticker);
    if (isPlaying) this.ticker = setInterval(() => this.tick(), progressMs);
  }

  private tick(): void {
    const position = this.sound?.currentTime ?? 0;
    if (position === this.position) return;
    this.position = position;
    this.notifyListeners();
  }

  private seek(position: number): void {
    this.position = position;
    if (this.sound) this.sound.currentTime = position;
    this.notifyListeners();
  }
}
