/*
 * Ties the devices of a call to its connection and reports to the owner through `events`. Devices
 * may be opened before, during or after `start`; each change of them ends in `putIn`, which passes
 * the current state to the connection, the local view and the listeners. Signals that arrive
 * before the connection exists are held and replayed by `start`. Opening devices and deriving keys
 * take time, so `hasEnded` is looked at again after such waits.
 */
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

/** A call over the browser's own WebRTC. */
export class WebMediaEngine extends ChangeNotifier implements CallMediaEngine {
  readonly protocol = { versions: [version], min: 65, max: 92 };

  /**
   * `CallDevices` has already forgotten the lost track when it calls this, so a new one can take
   * its place. A microphone that ended after ten seconds is opened again; one that ended after two
   * is reported missing, which avoids an endless loop of opening.
   */
  private readonly devices = new CallDevices((kind, mayComeBack) => {
    if (mayComeBack) void (kind === "audio" ? this.openMicrophone() : this.openCamera({ isFront: true }));
    else if (kind === "audio") this.missMicrophone("callNoMicrophone");
    else this.missCamera();
  });
  private connection: CallConnection | null = null;
  /** Signals that came before `start` was done. */
  private early: Uint8Array<ArrayBuffer>[] = [];
  private isMuted = false;
  /** There is no microphone for the call. */
  private isUnheard = false;
  private hasEnded = false;
  private local: MediaStream | null = null;
  private readonly sound = new Audio();
  /**
   * The tail of the queue of output changes; each `setSpeaker` is chained to it.
   */
  private output = Promise.resolve();

  constructor(
    private readonly events: CallMediaEvents,
    /** A relay of the build's own, as in its settings. */
    private readonly relay: string,
  ) {
    super();
  }

  get localVideo(): MediaStream | null {
    return this.local;
  }

  get remoteVideo(): MediaStream | null {
    // The stream exists as long as the connection does, so the other side's camera state decides
    // whether it is shown.
    return this.connection?.isRemoteCameraOn ? this.connection.remote : null;
  }

  get isConnected(): boolean {
    return this.connection?.isWell ?? false;
  }

  async openDevices(isVideo: boolean): Promise<void> {
    // Both helpers handle a refusal themselves, so a missing microphone doesn't keep the camera
    // from being opened. The call may end while the browser is still asking the user.
    await this.openMicrophone();
    if (isVideo && !this.hasEnded) await this.openCamera({ isFront: true });
  }

  async start(config: CallReadyConfig): Promise<void> {
    if (!config.libraryVersions.includes(version)) return this.events.failure("callOtherApp");
    const iceServers = [...iceServersOf(config.servers), ...ownRelay(this.relay)];
    // Without p2p the policy below is "relay", which permits only relayed candidates: with no TURN
    // server there would be no path at all.
    if (!config.p2pAllowed && !iceServers.some(isRelay)) return this.events.failure("callNoRelay");
    const cipher = await SignalCipher.create(config.encryptionKey, config.isOutgoing);
    // `stop` may have run while the keys were derived; a connection made now would never be
    // disposed of.
    if (this.hasEnded) return;
    const connection = new CallConnection({
      cipher,
      isCaller: config.isOutgoing,
      network: { iceServers, iceTransportPolicy: config.p2pAllowed ? "all" : "relay" },
      send: (bytes) => this.events.signaling(bytes),
      changed: () => this.notifyListeners(),
      failed: (text) => this.events.failure(text),
    });
    // From here to the end of the method nothing is awaited, so no new signal can slip in ahead of
    // the held ones. Devices that were opened earlier are handed over before the first held signal
    // is read.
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
    // Set first, so that an opening still under way finds the call over: `CallDevices` stops a
    // track that arrives late, and a late failure isn't reported.
    this.hasEnded = true;
    this.connection?.dispose();
    this.devices.dispose();
    mediaDevices?.removeEventListener("devicechange", this.lookForMicrophone);
    this.sound.srcObject = null;
  }

  /**
   * Muting keeps the device open and only disables its track. The wish is stored, so `putIn` also
   * applies it to a microphone that is opened later.
   */
  setMuted(isMuted: boolean): void {
    this.isMuted = isMuted;
    this.putIn();
  }

  /** A computer has no earpiece: this takes the other one of several outputs. */
  setSpeaker(isOn: boolean): void {
    // One after the other: the browser may take longer for the first.
    this.output = this.output
      .then(async () => this.sound.setSinkId(isOn ? await otherOutput() : ""))
      .catch(reportError);
  }

  setVideoEnabled(isEnabled: boolean, isFront = true): void {
    if (isEnabled) void this.openCamera({ isFront });
    else {
      // This also cancels a camera that is still being opened: its request number is no longer the
      // latest, so its track is stopped on arrival.
      this.devices.closeCamera();
      this.putIn();
    }
  }

  switchCamera(): void {
    this.devices.takeNextCamera().then(() => this.putIn(), reportError);
  }

  private async openMicrophone(): Promise<void> {
    try {
      await this.devices.takeMicrophone();
    } catch (error) {
      if (!this.hasEnded) this.missMicrophone(microphoneFault(error));
      return;
    }
    if (this.hasEnded) return;
    // Takes back the earlier complaint, but only if a microphone had been missing.
    if (this.isUnheard) this.events.error(null);
    this.isUnheard = false;
    this.putIn();
  }

  /**
   * May run repeatedly while the microphone stays away: adding the same listener again has no
   * effect. The listener stays until `stop`.
   */
  private missMicrophone(reason: TextKey): void {
    this.isUnheard = true;
    // From the first listener on the browser watches all cameras and microphones, which takes a process of its own.
    mediaDevices?.addEventListener("devicechange", this.lookForMicrophone);
    this.events.error(reason);
    this.putIn();
  }

  private async openCamera(choice: CameraChoice): Promise<void> {
    try {
      await this.devices.takeCamera(choice);
      this.putIn();
    } catch {
      if (!this.hasEnded) this.missCamera();
    }
  }

  /** A headset may be put on, or come back. */
  private readonly lookForMicrophone = () => {
    // The browser fires this event for cameras and outputs too, so a call that has its microphone
    // ignores it.
    if (this.isUnheard) void this.openMicrophone();
  };

  private missCamera(): void {
    this.events.cameraMissing();
    this.events.error("callNoCamera");
    this.putIn();
  }

  /** Brings what is open to the other side and to the views. */
  private putIn(): void {
    // Safe to repeat at any time, since it works from the present state and not from what changed.
    // Before `start` there is no connection, and only the local view and the listeners are served.
    const { microphone, camera } = this.devices;
    if (microphone) microphone.enabled = !this.isMuted;
    // The stream is replaced only when its track is another one, so muting doesn't give the view a
    // new stream.
    if (this.local?.getTracks()[0] !== camera) this.local = camera && new MediaStream([camera]);
    this.connection?.setTrack("audio", microphone);
    this.connection?.setTrack("video", camera);
    this.connection?.tellState(this.isMuted, camera !== null);
    this.notifyListeners();
  }
}

/** The browser's name for it; the usual one has none. */
async function otherOutput(): Promise<string> {
  const outputs = (await navigator.mediaDevices.enumerateDevices()).filter(
    ({ kind, deviceId }) => kind === "audiooutput" && deviceId !== "communications",
  );
  const standard = outputs.find(({ deviceId }) => deviceId === "default");
  // "default" is a second entry for one of the real outputs, with the same `groupId`. Comparing
  // ids alone could therefore pick the very device that is already playing.
  const other = outputs.find((output) => output !== standard && output.groupId !== standard?.groupId);
  return other?.deviceId ?? "";
}

function microphoneFault(error: unknown): TextKey {
  // `NotAllowedError` means that permission was denied; other faults, such as `NotFoundError`,
  // count as no microphone.
  const isRefused = error instanceof DOMException && error.name === "NotAllowedError";
  return isRefused ? "callMicrophoneRefused" : "callNoMicrophone";
}

function reportUnlessStopped(error: Error): void {
  // Clearing `srcObject` in `stop` can interrupt a pending `play`, which then rejects with
  // `AbortError`.
  if (error.name !== "AbortError") reportError(error);
}
