import type { Disposable } from "../../base/Disposable.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { ConnectionWatch } from "./ConnectionWatch.ts";
import type { Signal } from "./Signal.ts";
import type { SignalCipher } from "./SignalCipher.ts";
import { SignalLine } from "./SignalLine.ts";

type Kind = "audio" | "video";

/** Candidates that are found within this time travel together. */
const gatherMs = 100;
/** A network that changes gets this long before it is tried again. */
const restartPauseMs = 3000;

/** Enough for a call; the browser's whole list would make the offer half as long again. */
const codecs: Readonly<Record<Kind, readonly string[]>> = {
  audio: ["audio/opus"],
  video: ["video/VP8", "video/rtx"],
};

interface ConnectionOptions {
  readonly cipher: SignalCipher;
  readonly isCaller: boolean;
  readonly network: RTCConfiguration;
  send(bytes: Uint8Array): void;
  /** The connection, or the other side's sound or camera, came or went. */
  changed(): void;
  failed(text: TextKey): void;
}

/**
 * The road for sound and pictures. The side that was called makes all offers: it is ready last, and TDLib drops what
 * reaches it before. Both directions are there from the first offer on, so mute and camera need no second one.
 */
export class CallConnection implements Disposable {
  /** What is heard and seen of the other side. */
  readonly remote = new MediaStream();
  isRemoteCameraOn = false;
  private readonly peer: RTCPeerConnection;
  private readonly line: SignalLine;
  private readonly watch: ConnectionWatch;
  private readonly tracks: Record<Kind, MediaStreamTrack | null> = { audio: null, video: null };
  private found: RTCIceCandidateInit[] = [];
  private lastRestart = { signal: 0, at: 0 };

  constructor(private readonly options: ConnectionOptions) {
    this.peer = new RTCPeerConnection({ ...options.network, bundlePolicy: "max-bundle" });
    this.line = new SignalLine({
      cipher: options.cipher,
      send: (bytes) => options.send(bytes),
      deliver: (signal) => this.take(signal),
    });
    this.watch = new ConnectionWatch(this.peer, {
      hasHeard: () => this.line.hasHeard,
      restart: () => this.restart(),
      failed: (text) => options.failed(text),
      changed: () => options.changed(),
    });
    this.peer.onicecandidate = ({ candidate }) => candidate && this.gather(candidate);
    this.peer.ontrack = ({ track }) => {
      this.remote.addTrack(track);
      options.changed();
    };
    if (options.isCaller) return;
    for (const kind of ["audio", "video"] as const) {
      const transceiver = this.peer.addTransceiver(kind, { direction: "sendrecv", streams: [this.remote] });
      const { codecs: known = [] } = RTCRtpReceiver.getCapabilities(kind) ?? {};
      transceiver.setCodecPreferences(known.filter(({ mimeType }) => codecs[kind].includes(mimeType)));
    }
    void this.offer();
  }

  get isWell(): boolean {
    return this.watch.isWell;
  }

  receive(bytes: Uint8Array<ArrayBuffer>): void {
    void this.line.receive(bytes);
  }

  setTrack(kind: Kind, track: MediaStreamTrack | null): void {
    this.tracks[kind] = track;
    void this.fill(kind);
  }

  tellState(isMuted: boolean, isCameraOn: boolean): void {
    this.line.send({ t: "state", m: isMuted, v: isCameraOn });
  }

  dispose(): void {
    this.watch.dispose();
    this.line.dispose();
    this.peer.close();
  }

  private async take(signal: Signal): Promise<void> {
    const { peer } = this;
    switch (signal.t) {
      case "offer":
        await peer.setRemoteDescription({ type: "offer", sdp: signal.s });
        for (const transceiver of peer.getTransceivers()) transceiver.direction = "sendrecv";
        await Promise.all([this.fill("audio"), this.fill("video")]);
        await peer.setLocalDescription();
        this.line.send({ t: "answer", s: peer.localDescription!.sdp });
        break;
      case "answer":
        await peer.setRemoteDescription({ type: "answer", sdp: signal.s });
        break;
      case "ice":
        // Those of an earlier offer are refused.
        await Promise.allSettled(signal.c.map((candidate) => peer.addIceCandidate(candidate)));
        break;
      case "restart":
        this.restart();
        break;
      case "state":
        this.isRemoteCameraOn = signal.v;
        this.options.changed();
    }
  }

  /** Looks for another road, one try at a time. */
  private restart(): boolean {
    const { signal, at } = this.lastRestart;
    const isUnderWay = this.peer.signalingState !== "stable" || this.line.isWaitingFor(signal);
    if (isUnderWay || performance.now() - at < restartPauseMs) return false;
    if (this.options.isCaller) this.noteRestart(this.line.send({ t: "restart" }));
    else void this.offer({ iceRestart: true });
    return true;
  }

  private async offer(options?: RTCOfferOptions): Promise<void> {
    const { peer } = this;
    const description = await peer.createOffer(options);
    await peer.setLocalDescription(description);
    if (peer.signalingState !== "closed")
      this.noteRestart(this.line.send({ t: "offer", s: description.sdp! }));
  }

  private noteRestart(signal: number): void {
    this.lastRestart = { signal, at: performance.now() };
  }

  private gather(candidate: RTCIceCandidate): void {
    if (this.found.length === 0)
      setTimeout(() => {
        if (this.peer.signalingState !== "closed") this.line.send({ t: "ice", c: this.found });
        this.found = [];
      }, gatherMs);
    const { sdpMLineIndex, usernameFragment } = candidate;
    this.found.push({ candidate: candidate.candidate, sdpMLineIndex, usernameFragment });
  }

  private async fill(kind: Kind): Promise<void> {
    const transceiver = this.peer.getTransceivers().find(({ receiver }) => receiver.track.kind === kind);
    if (this.peer.signalingState !== "closed") await transceiver?.sender.replaceTrack(this.tracks[kind]);
  }
}
