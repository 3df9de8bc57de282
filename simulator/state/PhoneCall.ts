import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import type { CallNews } from "../core/CallLine.ts";
import { newId } from "../core/newId.ts";
import { toBase64 } from "../media/bytes.ts";
import { fromUser } from "../world/message.ts";
import { arrive } from "./arrive.ts";
import { openPrivateChat } from "./openPrivateChat.ts";

/** Whoever was called gets the key a little later. */
const keyDelay = 25;

interface Given {
  readonly userId: number;
  readonly isOutgoing: boolean;
  readonly isVideo: boolean;
  /** Those of the caller's program. */
  readonly versions: readonly string[];
  readonly uniqueId?: string;
  readonly key?: string;
}

/** One account's side of a call. */
export class PhoneCall {
  readonly id: number;
  readonly uniqueId: string;
  readonly key: string;
  /** Another program is at the other end, not just somebody of this world. */
  isJoined: boolean;
  private state: td.CallState = { "@type": "callStatePending", is_created: true, is_received: false };

  constructor(
    private readonly account: Account,
    private readonly given: Given,
  ) {
    const { calls } = account.world;
    this.id = calls.size + 1;
    this.uniqueId = given.uniqueId ?? String(newId());
    this.key = given.key ?? toBase64(crypto.getRandomValues(new Uint8Array(256)));
    this.isJoined = !given.isOutgoing;
    calls.set(this.id, this);
    this.tell();
  }

  get isOutgoing(): boolean {
    return this.given.isOutgoing;
  }

  get isPending(): boolean {
    return this.state["@type"] === "callStatePending";
  }

  get isReady(): boolean {
    return this.state["@type"] === "callStateReady";
  }

  get isOver(): boolean {
    return this.state["@type"] === "callStateDiscarded" || this.state["@type"] === "callStateError";
  }

  ring(): void {
    if (this.isPending) this.change({ "@type": "callStatePending", is_created: true, is_received: true });
  }

  /** Both have agreed; the other side's program speaks these versions. */
  take(theirs: readonly string[]): void {
    if (!this.isPending) return;
    const versions = this.given.versions.filter((version) => theirs.includes(version));
    this.change({ "@type": "callStateExchangingKeys" });
    this.account.later(this.given.isOutgoing ? 0 : keyDelay, () =>
      this.change({
        "@type": "callStateReady",
        protocol: {
          "@type": "callProtocol",
          udp_p2p: true,
          udp_reflector: true,
          min_layer: 65,
          max_layer: 92,
          library_versions: versions,
        },
        servers: [],
        config: "{}",
        encryption_key: this.key,
        emojis: ["🦉", "⛵", "🍋", "🚋"],
        allow_p2p: true,
        is_group_call_supported: false,
        custom_parameters: "",
      }),
    );
  }

  /** Leaves its message in the chat. */
  end(reason: td.CallDiscardReason, duration: number): void {
    if (this.isOver) return;
    const news = { need_rating: false, need_debug_information: false, need_log: false };
    this.change({ "@type": "callStateDiscarded", reason, ...news });
    const { world } = this.account;
    const { userId, isOutgoing, isVideo } = this.given;
    arrive(world, openPrivateChat(world, userId), {
      sender_id: fromUser(isOutgoing ? world.users.me : userId),
      content: {
        "@type": "messageCall",
        unique_id: this.uniqueId,
        is_video: isVideo,
        discard_reason: reason,
        duration,
      },
    });
  }

  /** What another program tells of this call. */
  hear(news: CallNews): void {
    if (news.what === "heard") {
      this.isJoined = true;
      this.ring();
    } else if (news.what === "taken") {
      if (this.isOutgoing) this.take(news.versions);
      // A third program was quicker.
      else if (this.isPending) this.end({ "@type": "callDiscardReasonEmpty" }, 0);
    } else if (news.what === "over") this.end(news.reason, news.duration);
    // The library drops what comes too early.
    else if (news.what === "signal" && this.isReady)
      this.account.emit({ "@type": "updateNewCallSignalingData", call_id: this.id, data: news.data });
  }

  private change(state: td.CallState): void {
    if (this.isOver) return;
    this.state = state;
    this.tell();
  }

  private tell(): void {
    const { userId, isOutgoing, isVideo } = this.given;
    const call: td.call = {
      "@type": "call",
      id: this.id,
      unique_id: this.uniqueId,
      user_id: userId,
      is_outgoing: isOutgoing,
      is_video: isVideo,
      state: this.state,
    };
    this.account.emit({ "@type": "updateCall", call });
  }
}
