import { createHash } from "node:crypto";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { KeyExchange, type SharedKey } from "./KeyExchange.ts";
import { type EndOfCall, endOfCall, type ServerCall } from "./ServerCall.ts";
import type { ServerChat } from "./ServerChat.ts";
import { now } from "./time.ts";

type Protocol = Read<"PhoneCallProtocol">;

/** A call between the account's user and somebody else, who does here what their program would do. */
export class PhoneCall implements ServerCall {
  readonly id: number;
  /** What the user's program said to theirs, oldest first. */
  readonly signals: Buffer[] = [];
  private readonly exchange = new KeyExchange();
  private shared: SharedKey | undefined;
  private startedAt = 0;
  /** The program knows that it rings. */
  isRinging = false;
  end: EndOfCall | undefined;

  constructor(
    private readonly account: TelegramAccount,
    readonly chat: ServerChat,
    /** The user calls them. */
    readonly isOutgoing: boolean,
    readonly isVideo: boolean,
    /** What the two programs have in common. */
    public protocol: Protocol,
  ) {
    this.id = account.nextNumber();
    account.calls.push(this);
  }

  /** They call the user, with a program that speaks these versions. */
  static from(account: TelegramAccount, chat: ServerChat, ...versions: string[]): PhoneCall {
    const layers = { min_layer: 65, max_layer: 92 };
    const protocol = {
      _: "phoneCallProtocol",
      udp_p2p: true,
      ...layers,
      library_versions: versions,
    } as const;
    const call = new PhoneCall(account, chat, false, false, protocol);
    call.tell(call.requested);
    return call;
  }

  /** Only the two sides know it. */
  get key(): Buffer {
    if (!this.shared) throw new Error("The two sides have no key yet");
    return this.shared.key;
  }

  // What the other person does

  /** Their phone rings. */
  ring(): void {
    this.tell({ ...this.waiting, receive_date: now() });
  }

  /** They take the call. */
  accept(protocol = this.protocol): void {
    this.protocol = protocol;
    this.tell({ _: "phoneCallAccepted", ...this.common, g_b: this.exchange.publicKey, protocol });
  }

  /** They decline, hang up, or are gone. */
  discard(reason: EndOfCall): void {
    const [ended, noted] = this.close(reason);
    this.account.tellLoosely(ended!);
    this.account.tell(noted!);
  }

  signal(data: Buffer): void {
    this.account.tell({ _: "updatePhoneCallSignalingData", phone_call_id: this.id, data });
  }

  // What the user's program does

  /** It called them. */
  get waiting(): Extract<Written<"PhoneCall">, { readonly _: "phoneCallWaiting" }> {
    return { _: "phoneCallWaiting", ...this.common, protocol: this.protocol };
  }

  /** They called it. */
  private get requested(): Written<"PhoneCall"> {
    const g_a_hash = createHash("sha256").update(this.exchange.publicKey).digest();
    return { _: "phoneCallRequested", ...this.common, g_a_hash, protocol: this.protocol };
  }

  noteRinging(): void {
    this.isRinging = true;
  }

  /** Their program answers at once. */
  take(theirs: Buffer): Written<"PhoneCall"> {
    const ready = this.confirm(theirs);
    setImmediate(() => this.tell(ready));
    return this.waiting;
  }

  pass(_: TelegramAccount, data: Buffer): void {
    this.signals.push(data);
  }

  /** It has the key's other half: the call begins. */
  confirm(theirs: Buffer): Written<"PhoneCall"> {
    this.shared = this.exchange.agree(theirs);
    this.startedAt = now();
    return {
      _: "phoneCall",
      ...this.common,
      p2p_allowed: true,
      g_a_or_b: this.exchange.publicKey,
      key_fingerprint: this.shared.fingerprint,
      protocol: this.protocol,
      connections: [],
      start_date: this.startedAt,
    };
  }

  close(end: EndOfCall): Written<"Update">[] {
    this.end = end;
    const { account, chat, id, isVideo: video } = this;
    const duration = this.startedAt ? now() - this.startedAt : undefined;
    const { phone_call, action } = endOfCall({ id, video, end, duration });
    const message = account.addMessage(chat, this.isOutgoing ? account.me : chat.id, "", { action });
    return [{ _: "updatePhoneCall", phone_call }, account.recordNew(chat, message)];
  }

  tell(phone_call: Written<"PhoneCall">): void {
    this.account.tellLoosely({ _: "updatePhoneCall", phone_call });
  }

  private get common() {
    const { me } = this.account;
    const [admin_id, participant_id] = this.isOutgoing ? [me, this.chat.id] : [this.chat.id, me];
    return { id: this.id, access_hash: this.id, date: now(), video: this.isVideo, admin_id, participant_id };
  }
}
