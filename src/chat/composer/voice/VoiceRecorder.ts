import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import type { OggRecording, VoiceNote } from "./OggRecording.ts";

/** Above the place where the finger went down. */
const cancelDistance = 70;
const shortest = 0.5;

/** One press of the button, from the request for the microphone on. */
interface Take {
  track?: MediaStreamTrack;
  recording?: OggRecording;
}

const openMicrophone = () => navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } });
const loadRecording = () => import("./OggRecording.ts");

/**
 * Records while the button is held. The microphone is open only meanwhile: whatever ends a take lets go of it at
 * once, and a take that ended before the microphone was there closes it on arrival.
 */
export class VoiceRecorder extends ChangeNotifier {
  isReady = false;
  /** Why it isn't ready. */
  problem: TextKey | undefined = undefined;
  isRecording = false;
  isCancelArmed = false;
  /** Of the running or the last take. */
  seconds = 0;
  private take: Take | undefined;
  private pressedAt = 0;
  private isAsking = false;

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
      await this.explain(error);
    } finally {
      this.isAsking = false;
    }
  }

  /** The button goes down, at a height in the window. */
  async press(y: number): Promise<void> {
    if (!this.isReady) return this.prepare();
    if (this.take) return;
    const take: Take = {};
    this.take = take;
    this.pressedAt = y;
    this.change({ isCancelArmed: false, seconds: 0 });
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
      this.cancel();
      this.change({ isReady: false });
      await this.explain(error);
    }
  }

  move(y: number): void {
    const isCancelArmed = y - this.pressedAt < -cancelDistance;
    if (this.isRecording && isCancelArmed !== this.isCancelArmed) this.change({ isCancelArmed });
  }

  /** The button goes up. Gives what is to be sent, unless the take was too short or is to be dropped. */
  async release(): Promise<VoiceNote | undefined> {
    const isWanted = this.isRecording && !this.isCancelArmed && this.seconds >= shortest;
    const recording = this.end();
    if (isWanted) return recording?.finish();
    recording?.cancel();
    return undefined;
  }

  /** Ends a take that nobody will send. */
  cancel(): void {
    this.end()?.cancel();
  }

  override dispose(): void {
    this.cancel();
    super.dispose();
  }

  private end(): OggRecording | undefined {
    const { take } = this;
    this.take = undefined;
    take?.track?.stop();
    if (take) this.change({ isRecording: false, isCancelArmed: false });
    return take?.recording;
  }

  private count(seconds: number): void {
    const isNews = !this.isRecording || Math.floor(seconds * 10) > Math.floor(this.seconds * 10);
    this.seconds = seconds;
    if (isNews) this.change({ isRecording: true });
  }

  private fail(): void {
    this.cancel();
    showToast("composerMicrophoneFailed");
  }

  private async explain(error: unknown): Promise<void> {
    const isRefused = error instanceof DOMException && error.name === "NotAllowedError";
    const problem = isRefused ? "composerMicrophonePermissionRequired" : "composerMicrophoneFailed";
    const isForGood = isRefused && (await permission()) === "denied";
    if (this.isDisposed) return;
    this.change({ problem });
    showToast(isForGood ? "composerMicrophonePermissionSettings" : problem);
  }

  private change(
    change: Partial<Pick<VoiceRecorder, "isReady" | "problem" | "isRecording" | "isCancelArmed" | "seconds">>,
  ): void {
    Object.assign(this, change);
    this.notifyListeners();
  }
}

async function permission(): Promise<PermissionState> {
  const { state } = await navigator.permissions.query({ name: "microphone" });
  return state;
}

function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
