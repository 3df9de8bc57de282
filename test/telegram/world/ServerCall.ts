import type { Query, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";

const reasons = {
  missed: "phoneCallDiscardReasonMissed",
  disconnected: "phoneCallDiscardReasonDisconnect",
  hungUp: "phoneCallDiscardReasonHangup",
  busy: "phoneCallDiscardReasonBusy",
} as const;

export type EndOfCall = keyof typeof reasons;

/** What a program does with a call. */
export interface ServerCall {
  readonly id: number;
  readonly end: EndOfCall | undefined;
  /** As the one who waits for the other sees it. */
  readonly waiting: Written<"PhoneCall">;
  /** The program that is called knows that it rings. */
  noteRinging(): void;
  /** It takes the call, with its half of the key. */
  take(key: Buffer): Written<"PhoneCall">;
  /** The caller's program has both halves: the call begins. */
  confirm(key: Buffer, fingerprint: Query<"phone.confirmCall">["key_fingerprint"]): Written<"PhoneCall">;
  /** It says something to the other program. */
  pass(from: TelegramAccount, data: Buffer): void;
  close(end: EndOfCall, account: TelegramAccount): Written<"Update">[];
}

/** What both are told of the end, and what the chat says of it from then on. */
export function endOfCall(call: {
  readonly id: number;
  readonly video: boolean;
  readonly end: EndOfCall;
  readonly duration: number | undefined;
}) {
  const { id, video, end, duration } = call;
  const reason = { _: reasons[end] } as const;
  return {
    phone_call: { _: "phoneCallDiscarded", id, video, reason, duration },
    action: { _: "messageActionPhoneCall", call_id: id, video, reason, duration },
  } as const;
}
