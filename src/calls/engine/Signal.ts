/** What two programs tell each other while they hold a call. The names are short since a server carries them. */
export type Signal =
  | { readonly t: "offer" | "answer"; readonly s: string }
  | { readonly t: "ice"; readonly c: readonly RTCIceCandidateInit[] }
  /** The caller asks the callee, who makes all offers, for a new one. */
  | { readonly t: "restart" }
  /** The microphone is muted, the camera is on. */
  | { readonly t: "state"; readonly m: boolean; readonly v: boolean };

interface NumberedSignal {
  /** From 1 up; 0 for a bare receipt, which has nothing else. */
  readonly n: number;
  /** The highest number that has arrived without a gap. */
  readonly a: number;
}

export type SignalMessage = NumberedSignal & (Signal | { readonly t?: undefined });
