import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { reportError } from "../../base/reportError.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { CallConnection } from "./CallConnection.ts";
import { CallDevices, type CameraChoice } from "./CallDevices.ts";
import type { CallMediaEngine, CallMediaEvents, CallReadyConfig } from "./CallMediaEngine.ts";
import { iceServersOf, isRelay, ownRelay } from "./iceServersOf.ts";
import { SignalCipher } from "./SignalCipher.ts";

/** Other programs speak other versions: naming one that isn't spoken here would give silent calls. */
const version = "zelk-1";

const { mediaDevices } = globalThis.navigator ?? {};

/** Calls over the browser's own WebRTC. */
export class WebMediaEngine extends ChangeNotifier implements CallMediaEngine {
  readonly protocol = { versions: [version], min: 65, max: 92 };
  events: CallMediaEvents = { signaling() {}, error() {}, failure() {}, cameraMissing() {} };

  private devices = this.newDevices();
  private connection: CallConnection | null = null;
  /** Signals that came before `start` was done. */
  private early: Uint8Array<ArrayBuffer>[] = [];
  private isMuted = false;
  private isSpeakerOn = false;
  /** There is a call, and no microphone for it. */
  private isUnheard = false;
  private local: MediaStream | null = null;
  private readonly sound = globalThis.Audio && new Audio();

  /** A relay of the build's own, as in its settings. */
  constructor(private readonly relay: string) {
    super();
  }

  get localVideo(): MediaStream | null {
    return this.local;
  }

  get remoteVideo(): MediaStream | null {
    return this.connection?.isRemoteCameraOn ? this.connection.remote : null;
  }

  get isConnected(): boolean {
    return this.connection?.isWell ?? false;
  }

  async openDevices(isVideo: boolean): Promise<void> {
    const { devices } = this;
    await this.openMicrophone();
    if (isVideo && devices === this.devices) await this.openCamera({ isFront: true });
  }

  async start(config: CallReadyConfig): Promise<void> {
    if (!config.libraryVersions.includes(version)) return this.events.failure("callOtherApp");
    const iceServers = [...iceServersOf(config.servers), ...ownRelay(this.relay)];
    if (!config.p2pAllowed && !iceServers.some(isRelay)) return this.events.failure("callNoRelay");
    const { devices } = this;
    const cipher = await SignalCipher.create(config.encryptionKey, config.isOutgoing);
    if (devices !== this.devices) return;
    const connection = new CallConnection({
      cipher,
      isCaller: config.isOutgoing,
      network: { iceServers, iceTransportPolicy: config.p2pAllowed ? "all" : "relay" },
      send: (bytes) => this.events.signaling(bytes),
      changed: () => this.notifyListeners(),
      failed: (text) => this.events.failure(text),
    });
    this.connection = connection;
    this.sound.srcObject = connection.remote;
    this.sound.play().catch(reportUnlessStopped);
    this.putIn();
    for (const bytes of this.early.splice(0)) connection.receive(bytes);
  }

  receiveSignaling(bytes: Uint8Array<ArrayBuffer>): void {
    if (this.connection) this.connection.receive(bytes);
    else this.early.push(bytes);
  }

  stop(): void {
    this.connection?.dispose();
    this.connection = null;
    this.devices.dispose();
    this.devices = this.newDevices();
    this.isUnheard = false;
    mediaDevices?.removeEventListener("devicechange", this.lookForMicrophone);
    this.early = [];
    this.isMuted = false;
    this.isSpeakerOn = false;
    this.sound.srcObject = null;
    this.putIn();
  }

  setMuted(isMuted: boolean): void {
    this.isMuted = isMuted;
    this.putIn();
  }

  /** A computer has no earpiece: this takes the other one of several outputs. */
  async setSpeaker(isOn: boolean): Promise<void> {
    this.isSpeakerOn = isOn;
    const outputs = (await navigator.mediaDevices.enumerateDevices()).filter(
      ({ kind, deviceId }) => kind === "audiooutput" && deviceId !== "communications",
    );
    const standard = outputs.find(({ deviceId }) => deviceId === "default");
    const other = outputs.find((output) => output !== standard && output.groupId !== standard?.groupId);
    if (this.isSpeakerOn === isOn) await this.sound.setSinkId((isOn && other?.deviceId) || "");
  }

  setVideoEnabled(isEnabled: boolean, isFront = true): void {
    if (isEnabled) void this.openCamera({ isFront });
    else {
      this.devices.closeCamera();
      this.putIn();
    }
  }

  switchCamera(): void {
    this.devices.takeNextCamera().then(() => this.putIn(), reportError);
  }

  private newDevices(): CallDevices {
    return new CallDevices((kind, mayComeBack) => {
      if (mayComeBack) void (kind === "audio" ? this.openMicrophone() : this.openCamera({ isFront: true }));
      else if (kind === "audio") this.missMicrophone("callNoMicrophone");
      else this.missCamera();
    });
  }

  private async openMicrophone(): Promise<void> {
    const { devices } = this;
    try {
      await devices.takeMicrophone();
    } catch (error) {
      if (devices === this.devices) this.missMicrophone(microphoneFault(error));
      return;
    }
    if (devices !== this.devices) return;
    if (this.isUnheard) this.events.error(null);
    this.isUnheard = false;
    this.putIn();
  }

  private missMicrophone(reason: TextKey): void {
    this.isUnheard = true;
    // From the first listener on the browser watches all cameras and microphones, which takes a process of its own.
    mediaDevices?.addEventListener("devicechange", this.lookForMicrophone);
    this.events.error(reason);
    this.putIn();
  }

  private async openCamera(choice: CameraChoice): Promise<void> {
    const { devices } = this;
    try {
      await devices.takeCamera(choice);
      this.putIn();
    } catch {
      if (devices === this.devices) this.missCamera();
    }
  }

  /** A headset may be put on, or come back. */
  private readonly lookForMicrophone = () => {
    if (this.isUnheard) void this.openMicrophone();
  };

  private missCamera(): void {
    this.events.cameraMissing();
    this.events.error("callNoCamera");
    this.putIn();
  }

  /** Brings what is open to the other side and to the views. */
  private putIn(): void {
    const { microphone, camera } = this.devices;
    if (microphone) microphone.enabled = !this.isMuted;
    if (this.local?.getTracks()[0] !== camera) this.local = camera && new MediaStream([camera]);
    this.connection?.setTrack("audio", microphone);
    this.connection?.setTrack("video", camera);
    this.connection?.tellState(this.isMuted, camera !== null);
    this.notifyListeners();
  }
}

function microphoneFault(error: unknown): TextKey {
  const isRefused = error instanceof DOMException && error.name === "NotAllowedError";
  return isRefused ? "callMicrophoneRefused" : "callNoMicrophone";
}

function reportUnlessStopped(error: Error): void {
  if (error.name !== "AbortError") reportError(error);
}
