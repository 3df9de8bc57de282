import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { Deferred } from "../../../base/Deferred.ts";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { mediaKeys } from "../../../media/sound/mediaKeys.ts";
import { pageWork } from "../../../platform/pageWork.ts";
import type { OggRecording, VoiceNote } from "./OggRecording.ts";

/** Above the place where the finger went down. */
const cancelDistance = 70;
const shortest = 0.5;

/** One press of the button, from the request for the microphone on. */
interface Take {
  track?: MediaStreamTrack;
  recording?: OggRecording;
  /** Its note is with whoever gets it, or there is none. */
  readonly over: Deferred<void>;
}

export interface VoiceRecorderEvents {
  /** The user has said all and let go of the button. */
  readonly onRecorded: (note: VoiceNote) => void;
  /** Something else ended it: nothing of what was said may be lost. */
  readonly onInterrupted: (note: VoiceNote) => void;
}

const openMicrophone = () => navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } });
const loadRecording = () => import("./OggRecording.ts");

/**
 * Records while the button is held. The microphone is open only meanwhile: whatever ends a take lets go of it at
 * once, and a take that ended before the microphone was there closes it on arrival.
 */
export class VoiceRecorder extends ChangeNotifier {
  isReady = false;
  /** Why nothing can be recorded, or wasn't. It stands above the button, which a notice would cover. */
  problem: TextKey | undefined = undefined;
  isRecording = false;
  isCancelArmed = false;
  /** Of the running or the last take. */
  seconds = 0;
  private take: Take | undefined;
  private pressedAt = 0;
  private isAsking = false;

  constructor(private readonly events: VoiceRecorderEvents) {
    super();
  }

  /** Asks for the microphone, which the user may have to allow. */
  async prepare(): Promise<void> {
    if (this.isReady || this.isAsking) return;
    this.isAsking = true;
    void loadRecording().catch(() => {});
    try {
      if ((await permission()) !== "granted") {
        this.change({ problem: "composerMicrophonePermissionRequired" });
        stopTracks(await openMicrophone());
      }
      this.change({ isReady: true, problem: undefined });
    } catch (error) {
      this.change({ problem: await problemOf(error) });
    } finally {
      this.isAsking = false;
    }
  }

  /** The button goes down, at a height in the window. */
  async press(y: number): Promise<void> {
    if (!this.isReady) return this.prepare();
    if (this.take) return;
    const take: Take = { over: new Deferred() };
    this.take = take;
    mediaKeys.keepQuiet(this, true);
    pageWork.add(take.over.promise, () => this.interrupt());
    this.pressedAt = y;
    this.change({ problem: undefined, isCancelArmed: false, seconds: 0 });
    try {
      const { OggRecording } = await loadRecording();
      const stream = await openMicrophone();
      const [track] = stream.getAudioTracks();
      if (this.take !== take || !track) return stopTracks(stream);
      take.track = track;
      track.addEventListener("ended", () => this.take === take && this.fail());
      const recording = new OggRecording(track, {
        onSound: (seconds) => this.take === take && this.count(seconds),
        onFailure: () => this.take === take && this.fail(),
      });
      take.recording = recording;
      await recording.start();
    } catch (error) {
      if (this.take !== take) return;
      this.interrupt();
      this.change({ problem: await problemOf(error) });
    }
  }

  move(y: number): void {
    const isCancelArmed = y - this.pressedAt < -cancelDistance;
    if (this.isRecording && isCancelArmed !== this.isCancelArmed) this.change({ isCancelArmed });
  }

  /** The button goes up. */
  release(): void {
    void this.end(this.events.onRecorded);
  }

  /** The user can't go on. */
  interrupt(): void {
    void this.end(this.events.onInterrupted);
  }

  /** Hands the note over, unless it is too short or the user was about to drop it. */
  private async end(handOver: (note: VoiceNote) => void): Promise<void> {
    const { take } = this;
    if (!take) return;
    const isWanted = this.isRecording && !this.isCancelArmed && this.seconds >= shortest;
    this.take = undefined;
    take.track?.stop();
    mediaKeys.keepQuiet(this, false);
    this.change({ isRecording: false, isCancelArmed: false });
    try {
      const note = isWanted && (await take.recording?.finish());
      if (note) handOver(note);
      else take.recording?.cancel();
    } catch (error) {
      showFailure(error, "chatMessageNotSent");
    } finally {
      take.over.resolve();
    }
  }

  private count(seconds: number): void {
    const isNews = !this.isRecording || Math.floor(seconds * 10) > Math.floor(this.seconds * 10);
    this.seconds = seconds;
    if (isNews) this.change({ isRecording: true });
  }

  private fail(): void {
    this.interrupt();
    this.change({ problem: "composerMicrophoneFailed" });
  }

  private change(
    change: Partial<Pick<VoiceRecorder, "isReady" | "problem" | "isRecording" | "isCancelArmed" | "seconds">>,
  ): void {
    Object.assign(this, change);
    this.notifyListeners();
  }
}

async function problemOf(error: unknown): Promise<TextKey> {
  const isRefused = error instanceof DOMException && error.name === "NotAllowedError";
  if (!isRefused) return "composerMicrophoneFailed";
  const isForGood = (await permission()) === "denied";
  return isForGood ? "composerMicrophonePermissionSettings" : "composerMicrophonePermissionRequired";
}

async function permission(): Promise<PermissionState> {
  const { state } = await navigator.permissions.query({ name: "microphone" });
  return state;
}

function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
