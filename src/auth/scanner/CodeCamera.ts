import { ChangeNotifier } from "../../base/ChangeNotifier.ts";

type DecodeCode = typeof import("jsqr").default;

/** Often enough to feel immediate, and seldom enough to leave the page its time. */
const lookEveryMs = 150;
/** A code fills a good part of the picture: more pixels would only take longer. */
const lookedAtPixels = 720;

/** The torch is no part of the standard's types. */
type TorchCapabilities = MediaTrackCapabilities & { readonly torch?: boolean };

/** Looks for QR codes with the machine's camera. */
export class CodeCamera extends ChangeNotifier {
  state: "starting" | "looking" | "stopped" | "failed" = "stopped";
  torch: "unavailable" | "off" | "on" = "unavailable";
  stream: MediaStream | null = null;
  private facing: "environment" | "user" = "environment";
  private timer: ReturnType<typeof setInterval> | undefined;
  private startNumber = 0;
  private readonly canvas = document.createElement("canvas");

  constructor(
    private readonly video: () => HTMLVideoElement | null,
    private readonly onCode: (text: string) => void,
  ) {
    super();
  }

  async start(): Promise<void> {
    this.stop();
    const number = this.startNumber;
    this.set("starting");
    try {
      // Before the camera, which nobody would turn off again if this failed.
      const { default: decode } = await import("jsqr");
      const stream = await this.openCamera();
      // It may have been stopped, or the screen closed, while the user was asked.
      if (number !== this.startNumber) {
        release(stream);
        return;
      }
      this.stream = stream;
      this.torch = this.hasTorch() ? "off" : "unavailable";
      this.timer = setInterval(() => this.look(decode), lookEveryMs);
      this.set("looking");
    } catch {
      if (number === this.startNumber) this.set("failed");
    }
  }

  stop(): void {
    this.startNumber += 1;
    clearInterval(this.timer);
    if (this.stream) release(this.stream);
    this.stream = null;
    this.torch = "unavailable";
    this.set("stopped");
  }

  async switchCamera(): Promise<void> {
    this.facing = this.facing === "environment" ? "user" : "environment";
    await this.start();
  }

  async toggleTorch(): Promise<void> {
    const turnsOn = this.torch === "off";
    const constraint = { torch: turnsOn } as MediaTrackConstraintSet;
    await this.stream?.getVideoTracks()[0]?.applyConstraints({ advanced: [constraint] });
    this.torch = turnsOn ? "on" : "off";
    this.notifyListeners();
  }

  override dispose(): void {
    this.stop();
    super.dispose();
  }

  private openCamera(): Promise<MediaStream> {
    return navigator.mediaDevices.getUserMedia({
      video: { facingMode: this.facing, width: { ideal: 1280 } },
    });
  }

  private hasTorch(): boolean {
    const capabilities = this.stream?.getVideoTracks()[0]?.getCapabilities() as TorchCapabilities | undefined;
    return capabilities?.torch ?? false;
  }

  private look(decode: DecodeCode): void {
    const video = this.video();
    if (!video || video.videoWidth === 0) return;
    const scale = Math.min(1, lookedAtPixels / Math.max(video.videoWidth, video.videoHeight));
    this.canvas.width = video.videoWidth * scale;
    this.canvas.height = video.videoHeight * scale;
    const { width, height } = this.canvas;
    const context = this.canvas.getContext("2d", { willReadFrequently: true })!;
    context.drawImage(video, 0, 0, width, height);
    const text = decode(context.getImageData(0, 0, width, height).data, width, height)?.data.trim();
    if (text) this.onCode(text);
  }

  private set(state: CodeCamera["state"]): void {
    this.state = state;
    this.notifyListeners();
  }
}

function release(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
