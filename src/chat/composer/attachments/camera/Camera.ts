import { ChangeNotifier } from "../../../../base/ChangeNotifier.ts";
import { presentTime } from "../../../../base/presentTime.ts";
import { twoDigits } from "../../../../base/twoDigits.ts";
import { mediaKeys } from "../../../../media/sound/mediaKeys.ts";
import { pageWork } from "../../../../platform/pageWork.ts";

export type CaptureKind = "photo" | "video";

/** The most widely played first. Left to itself, the browser takes a format that it may be too slow for. */
const videoFormats = [
  "video/mp4;codecs=avc1.42E01F,mp4a.40.2",
  "video/mp4;codecs=avc1.42E01F,opus",
  "video/webm;codecs=vp8,opus",
];

/** The machine's camera, for one picture or one video. */
export class Camera extends ChangeNotifier {
  state: "starting" | "ready" | "recording" | "failed" = "starting";
  stream: MediaStream | undefined;
  /** What was recorded, once that is over; undefined when the user doesn't want it. */
  film: Promise<File | undefined> | undefined;
  private deviceId: string | undefined;
  private startNumber = 0;
  private recorder: MediaRecorder | undefined;

  constructor(readonly kind: CaptureKind) {
    super();
  }

  async start(): Promise<void> {
    this.stop();
    const number = this.startNumber;
    const stream = await this.open().catch(() => undefined);
    if (this.isDisposed || number !== this.startNumber) {
      stopTracks(stream);
      return;
    }
    this.stream = stream;
    for (const track of stream?.getTracks() ?? []) track.addEventListener("ended", () => this.lose());
    this.set(stream ? "ready" : "failed");
  }

  /** Until the next start. What it records is over, and kept. */
  stop(): void {
    this.startNumber += 1;
    this.release();
    this.set("starting");
  }

  /** The next one, if there are several. */
  async switchCamera(): Promise<void> {
    const devices = await navigator.mediaDevices.enumerateDevices();
    const ids = devices.filter(({ kind }) => kind === "videoinput").map(({ deviceId }) => deviceId);
    const now = this.stream?.getVideoTracks()[0]?.getSettings().deviceId ?? "";
    this.deviceId = ids[(ids.indexOf(now) + 1) % ids.length];
    await this.start();
  }

  async takePhoto(video: HTMLVideoElement): Promise<File> {
    const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight);
    canvas.getContext("2d")!.drawImage(video, 0, 0);
    const picture = await canvas.convertToBlob({ type: "image/jpeg", quality: 0.92 });
    return new File([picture], `${nameByTime()}.jpg`, { type: picture.type });
  }

  /** Records until `finish`, or until something else ends it. */
  record(): Promise<File | undefined> {
    const mimeType = videoFormats.find((format) => MediaRecorder.isTypeSupported(format))!;
    const recorder = new MediaRecorder(this.stream!, { mimeType, videoBitsPerSecond: 4_000_000 });
    this.recorder = recorder;
    const type = mimeType.split(";", 1)[0]!;
    const name = `${nameByTime()}.${type.split("/")[1]}`;
    const parts: Blob[] = [];
    recorder.ondataavailable = ({ data }) => parts.push(data);
    this.film = new Promise((resolve) => {
      recorder.onstop = () => {
        mediaKeys.keepQuiet(this, false);
        resolve(this.film && new File(parts, name, { type }));
      };
    });
    mediaKeys.keepQuiet(this, true);
    pageWork.add(this.film, () => this.stop());
    // The browser puts finished parts on the disk.
    recorder.start(1000);
    this.set("recording");
    return this.film;
  }

  finish(): void {
    if (this.recorder?.state === "recording") this.recorder.stop();
  }

  discard(): void {
    this.film = undefined;
    this.stop();
  }

  override dispose(): void {
    super.dispose();
    this.release();
  }

  private async open(): Promise<MediaStream> {
    const video = { deviceId: this.deviceId, width: { ideal: 1920 }, height: { ideal: 1080 } };
    const { mediaDevices } = navigator;
    if (this.kind === "photo") return mediaDevices.getUserMedia({ video });
    // Without a microphone the video is silent.
    return mediaDevices
      .getUserMedia({ video, audio: true })
      .catch(() => mediaDevices.getUserMedia({ video }));
  }

  /** The camera or the microphone was unplugged. */
  private lose(): void {
    if (this.state === "recording") this.finish();
    else void this.start();
  }

  private release(): void {
    this.finish();
    stopTracks(this.stream);
    this.stream = undefined;
  }

  private set(state: Camera["state"]): void {
    this.state = state;
    this.notifyListeners();
  }
}

function stopTracks(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

function nameByTime(): string {
  const now = new Date(presentTime());
  const day = [now.getFullYear(), now.getMonth() + 1, now.getDate()].map(twoDigits).join("-");
  return `${day} ${[now.getHours(), now.getMinutes(), now.getSeconds()].map(twoDigits).join("-")}`;
}
