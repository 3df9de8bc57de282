import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { CallMediaEngine } from "../engine/CallMediaEngine.ts";

export type CallPhase =
  /** An outgoing call waits for Telegram. */
  | "requesting"
  | "ringingIncoming"
  /** The other side is being rung. */
  | "ringingOutgoing"
  | "exchangingKeys"
  | "active"
  /** It is over, and the screen still says why. */
  | "ending";

/** The call that the program holds. There is one at most. */
export interface ActiveCall {
  readonly account: TdAccount;
  /** Its sound and pictures. */
  readonly engine: CallMediaEngine;
  /** TDLib's; 0 until it is known. */
  id: number;
  /** Telegram's, the same on both sides; undefined until it is known. */
  uniqueId?: bigint;
  readonly userId: number;
  readonly isOutgoing: boolean;
  readonly isVideo: boolean;
  phase: CallPhase;
  /** The microphone sends silence. */
  muted: boolean;
  speakerOn: boolean;
  /** The user's camera is on. */
  videoEnabled: boolean;
  /** Both sides see the same ones when nobody listens in; empty until the call is active. */
  emojis: readonly string[];
  /** When the call became active, as `passedTime` counts. */
  startedAt?: number;
}
