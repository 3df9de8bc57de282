import type { Query, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { type EndOfCall, endOfCall, type ServerCall } from "./ServerCall.ts";
import { now } from "./time.ts";

type Protocol = Query<"phone.requestCall">["protocol"];

/** A call between two people who both sit before a program. What these say to each other is only passed on. */
export class JoinedCall implements ServerCall {
  readonly id: number;
  end: EndOfCall | undefined;
  private readonly isVideo: boolean;
  private readonly hash: Buffer;
  private readonly protocol: Protocol;
  private calleesKey: Buffer | undefined;
  private startedAt = 0;

  constructor(
    private readonly caller: TelegramAccount,
    private readonly callee: TelegramAccount,
    { video, g_a_hash, protocol }: Query<"phone.requestCall">,
  ) {
    this.id = caller.nextNumber();
    this.isVideo = Boolean(video);
    this.hash = g_a_hash;
    this.protocol = protocol;
    this.tell(callee, { _: "phoneCallRequested", ...this.common, g_a_hash: this.hash, protocol });
  }

  get waiting(): Written<"PhoneCall"> {
    return { _: "phoneCallWaiting", ...this.common, protocol: this.protocol };
  }

  noteRinging(): void {
    this.tell(this.caller, { ...this.waiting, receive_date: now() } as Written<"PhoneCall">);
  }

  take(g_b: Buffer): Written<"PhoneCall"> {
    this.calleesKey = g_b;
    this.tell(this.caller, { _: "phoneCallAccepted", ...this.common, g_b, protocol: this.protocol });
    return this.waiting;
  }

  confirm(g_a: Buffer, key_fingerprint: Query<"phone.confirmCall">["key_fingerprint"]): Written<"PhoneCall"> {
    this.startedAt = now();
    const ready = (g_a_or_b: Buffer): Written<"PhoneCall"> => ({
      _: "phoneCall",
      ...this.common,
      p2p_allowed: true,
      g_a_or_b,
      key_fingerprint,
      protocol: this.protocol,
      connections: [],
      start_date: this.startedAt,
    });
    this.tell(this.callee, ready(g_a));
    return ready(this.calleesKey!);
  }

  pass(from: TelegramAccount, data: Buffer): void {
    const other = this.otherThan(from);
    other.outsideCall(() => other.tell({ _: "updatePhoneCallSignalingData", phone_call_id: this.id, data }));
  }

  close(end: EndOfCall, account: TelegramAccount): Written<"Update">[] {
    this.end = end;
    const other = this.otherThan(account);
    const duration = this.startedAt ? now() - this.startedAt : undefined;
    const { phone_call, action } = endOfCall({ id: this.id, video: this.isVideo, end, duration });
    this.tell(other, phone_call);
    const chat = account.openChat("user", other.me);
    const message = account.addMessage(chat, this.caller.me, "", { action });
    return [{ _: "updatePhoneCall", phone_call }, account.recordNew(chat, message)];
  }

  private otherThan(account: TelegramAccount): TelegramAccount {
    return account === this.caller ? this.callee : this.caller;
  }

  private tell(account: TelegramAccount, phone_call: Written<"PhoneCall">): void {
    account.outsideCall(() => account.tellLoosely({ _: "updatePhoneCall", phone_call }));
  }

  private get common() {
    const [admin_id, participant_id] = [this.caller.me, this.callee.me];
    return { id: this.id, access_hash: this.id, date: now(), video: this.isVideo, admin_id, participant_id };
  }
}
