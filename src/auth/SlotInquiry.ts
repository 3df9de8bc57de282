import type { AuthorizationState } from "../../protocol/generated/td.ts";
import { delay, withTimeout } from "../base/timing.ts";
import { TDParse } from "../records/TDParse.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "../tdlib/TdObject.ts";

export interface AccountSummary {
  readonly slot: number;
  readonly userId: number;
  readonly name: string;
  readonly phone: string;
  /** Local path of the small profile photo. */
  readonly photoPath: string | null;
  readonly unreadChatCount: number;
  readonly unreadMessageCount: number;
}

const probeLimitMs = 2_000;
const profileLimitMs = 10_000;
const openingLimitMs = 20_000;
const openingPauseMs = 50;

type StateName = AuthorizationState["@type"];

/** Nobody is signed in yet: nothing is lost when such an account is deleted. */
export function isSignInState(state: StateName | null): boolean {
  return state?.startsWith("authorizationStateWait") ?? false;
}

/** Asks any account slot, also one that isn't active, who and how it is. */
export class SlotInquiry {
  constructor(private readonly client: TdClient) {}

  /** Null when nobody is signed in there. The photo comes later (`photoPathOf`). */
  async summaryOf(slot: number): Promise<AccountSummary | null> {
    const me = await this.ask({ "@type": "getMe" }, slot, profileLimitMs);
    if (!me) return null;
    const counts = this.client.unreadCountsForSlot(slot);
    return {
      slot,
      userId: me.id,
      name: TDParse.userName(me),
      phone: TDParse.formatPhone(me.phone_number),
      photoPath: null,
      unreadChatCount: counts.chatCount,
      unreadMessageCount: counts.messageCount,
    };
  }

  /** Downloads the small profile photo when needed. */
  async photoPathOf(slot: number): Promise<string | null> {
    const me = await this.ask({ "@type": "getMe" }, slot);
    const fileId = me?.profile_photo?.small.id;
    if (!fileId) return null;
    const file = await this.ask(
      { "@type": "downloadFile", file_id: fileId, priority: 1, offset: 0, limit: 0, synchronous: true },
      slot,
      profileLimitMs,
    );
    return file?.local.path || null;
  }

  /** The authorization state, once TDLib has opened the account; null when it takes too long. */
  async openedState(slot: number): Promise<StateName | null> {
    const deadline = performance.now() + openingLimitMs;
    while (this.client.clientId(slot) !== null && performance.now() < deadline) {
      const state = await this.ask({ "@type": "getAuthorizationState" }, slot);
      if (state && state["@type"] !== "authorizationStateWaitTdlibParameters") return state["@type"];
      await delay(openingPauseMs);
    }
    return null;
  }

  async userIdOf(slot: number): Promise<number | null> {
    const me = await this.ask({ "@type": "getMe" }, slot);
    return me?.id ?? null;
  }

  /** Null when the slot has no client, TDLib refuses or takes too long. */
  async ask<K extends TdFunctionName>(
    request: TdRequest<K>,
    slot: number,
    limitMs = probeLimitMs,
  ): Promise<TdAnswer<K> | null> {
    const clientId = this.client.clientId(slot);
    if (clientId === null) return null;
    return withTimeout(this.client.queryTo(request, clientId), limitMs).catch(() => null);
  }
}
