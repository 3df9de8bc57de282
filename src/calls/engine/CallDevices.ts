import type { Disposable } from "../../base/Disposable.ts";

export type CameraChoice = { readonly isFront: boolean } | { readonly deviceId: string };

const { mediaDevices } = globalThis.navigator ?? {};

/** What goes away sooner than this after it was opened would do so again. */
const shortestUseMs = 3000;

/**
 * Microphone and camera of one call. They are opened one by one, since a missing camera mustn't cost the microphone,
 * and whatever arrives after it stopped being wanted is closed at once.
 */
export class CallDevices implements Disposable {
  private openMicrophone: MediaStreamTrack | null = null;
  private openedCamera: MediaStreamTrack | null = null;
  private hasEnded = false;
  private lastRequest = 0;

  /** `onLost` hears of a device that went away by itself, and whether it is worth opening it anew. */
  constructor(private readonly onLost: (kind: string, mayComeBack: boolean) => void) {}

  get microphone(): MediaStreamTrack | null {
    return this.openMicrophone;
  }

  get camera(): MediaStreamTrack | null {
    return this.openedCamera;
  }

  /** Fails as `getUserMedia` does. */
  async takeMicrophone(): Promise<void> {
    const audio = { echoCancellation: true, noiseSuppression: true, autoGainControl: true };
    const track = await this.open({ audio });
    if (this.hasEnded || this.openMicrophone) track.stop();
    else this.openMicrophone = track;
  }

  /** Fails as `getUserMedia` does. */
  async takeCamera(choice: CameraChoice): Promise<void> {
    this.lastRequest += 1;
    const request = this.lastRequest;
    const which =
      "deviceId" in choice
        ? { deviceId: { exact: choice.deviceId } }
        : { facingMode: choice.isFront ? "user" : "environment" };
    const video = { ...which, width: { ideal: 1280 }, height: { ideal: 720 } };
    const track = await this.open({ video });
    if (this.hasEnded || request !== this.lastRequest) return track.stop();
    this.openedCamera?.stop();
    this.openedCamera = track;
  }

  /** False when there is only one. */
  async takeNextCamera(): Promise<boolean> {
    const present = this.openedCamera?.getSettings().deviceId;
    const cameras = (await mediaDevices!.enumerateDevices()).filter(({ kind }) => kind === "videoinput");
    const next = cameras[(cameras.findIndex(({ deviceId }) => deviceId === present) + 1) % cameras.length];
    if (!this.openedCamera || !next || next.deviceId === present) return false;
    await this.takeCamera(next);
    return true;
  }

  closeCamera(): void {
    this.lastRequest += 1;
    this.openedCamera?.stop();
    this.openedCamera = null;
  }

  dispose(): void {
    this.hasEnded = true;
    this.openMicrophone?.stop();
    this.closeCamera();
  }

  private async open(constraints: MediaStreamConstraints): Promise<MediaStreamTrack> {
    const [track] = (await mediaDevices!.getUserMedia(constraints)).getTracks() as [MediaStreamTrack];
    const openedAt = performance.now();
    track.addEventListener("ended", () => {
      if (track === this.openMicrophone) this.openMicrophone = null;
      else if (track === this.openedCamera) this.openedCamera = null;
      else return;
      this.onLost(track.kind, performance.now() - openedAt > shortestUseMs);
    });
    return track;
  }
}
