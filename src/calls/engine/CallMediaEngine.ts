import type { callServer } from "../../../protocol/generated/td.ts";
import type { Listenable } from "../../base/ChangeNotifier.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";

/** What TDLib tells once both sides have the key. */
export interface CallReadyConfig {
  readonly servers: readonly callServer[];
  readonly encryptionKey: Uint8Array<ArrayBuffer>;
  /** What both sides speak, as far as Telegram knows. */
  readonly libraryVersions: readonly string[];
  readonly isOutgoing: boolean;
  readonly p2pAllowed: boolean;
}

/** What the engine tells its owner. */
export interface CallMediaEvents {
  /** Bytes for the engine at the other end. */
  signaling(bytes: Uint8Array): void;
  /** Something is amiss, or nothing any more; the call goes on. */
  error(text: TextKey | null): void;
  /** The call can't go on. */
  failure(text: TextKey): void;
  /** The camera that was asked for isn't there. */
  cameraMissing(): void;
}

/** Sound and pictures of a single call. It tells its listeners when its pictures or its connection change. */
export interface CallMediaEngine extends Listenable {
  readonly protocol: {
    readonly versions: readonly string[];
    readonly min: number;
    readonly max: number;
  };
  /** The user's own camera, while it is on. */
  readonly localVideo: MediaStream | null;
  /** The other side's camera, while it is on. */
  readonly remoteVideo: MediaStream | null;
  /** Whether sound gets through at this moment. */
  readonly isConnected: boolean;

  /** Opens the microphone, and the camera for a video call. Resolves also when the user refuses. */
  openDevices(isVideo: boolean): Promise<void>;
  start(config: CallReadyConfig): void;
  receiveSignaling(bytes: Uint8Array<ArrayBuffer>): void;
  /** Lets go of all devices, for good. */
  stop(): void;
  /** What is set before `start` holds from then on. */
  setMuted(isMuted: boolean): void;
  setSpeaker(isOn: boolean): void;
  setVideoEnabled(isEnabled: boolean, isFront?: boolean): void;
  /** Takes the next camera, if there is another one. */
  switchCamera(): void;
}
