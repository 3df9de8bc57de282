import type * as td from "../../../protocol/generated/td.ts";
import { delay, TimeoutError, withTimeout } from "../../base/timing.ts";
import { TdJson } from "../TdJson.ts";
import type { TdRequests } from "../TdRequests.ts";
import { TdSessionRestoreException } from "./TdSessionRestoreException.ts";

const waitLimitMs = 20_000;
const pauseMs = 250;

export interface AuthorizationState {
  readonly type: td.AuthorizationState["@type"];
  /** The QR login link, in the state that has one. */
  readonly link: string;
}

/** Follows the sign-in state of a client that is not the active one, whose updates reach nobody. */
export class AuthorizationWatch {
  constructor(
    private readonly requests: TdRequests,
    private readonly sendParameters: (clientId: number) => Promise<void>,
  ) {}

  async stateOf(clientId: number, limitMs: number): Promise<AuthorizationState> {
    const reply = await withTimeout(
      this.requests.query({ "@type": "getAuthorizationState" }, clientId),
      limitMs,
    );
    return { type: reply["@type"], link: TdJson.str(reply, "link") ?? "" };
  }

  async userIdOf(clientId: number, limitMs: number): Promise<number> {
    const me = await withTimeout(this.requests.query({ "@type": "getMe" }, clientId), limitMs);
    return me.id;
  }

  /** Asks again and again until `decide` gives or throws something. */
  async waitFor<T>(
    clientId: number,
    timeoutMessage: string,
    decide: (state: AuthorizationState) => T | undefined,
  ): Promise<T> {
    const deadline = performance.now() + waitLimitMs;
    while (performance.now() < deadline) {
      const state = await this.stateOf(clientId, 3_000);
      if (state.type === "authorizationStateWaitTdlibParameters") {
        await withTimeout(this.sendParameters(clientId), deadline - performance.now(), timeoutMessage);
      }
      const decision = decide(state);
      if (decision !== undefined) return decision;
      await delay(pauseMs);
    }
    throw new TimeoutError(timeoutMessage);
  }

  /** A revoked session looks ready for a moment after its start. */
  async verifyStable(slot: number, clientId: number, expectedUserId: number): Promise<void> {
    const userId = await this.userIdOf(clientId, 5_000);
    if (userId !== expectedUserId) {
      throw new TdSessionRestoreException(
        `Restored account user mismatch for slot ${slot}: expected ${expectedUserId}, got ${userId}`,
      );
    }
    for (let check = 0; check < 10; check += 1) {
      await delay(pauseMs);
      const { type } = await this.stateOf(clientId, 2_000);
      if (type === "authorizationStateReady") continue;
      throw new TdSessionRestoreException(
        `Restored account session closed during verification for slot ${slot}: ${type}`,
      );
    }
  }
}
