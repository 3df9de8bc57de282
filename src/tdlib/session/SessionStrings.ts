import { decodeSessionString } from "../../../protocol/sessionString.ts";
import { debugLog } from "../../base/debugLog.ts";
import { withTimeout } from "../../base/timing.ts";
import type { Platform } from "../../platform/Platform.ts";
import { ApiCredentialsConfig } from "../connection/ApiCredentialsConfig.ts";
import type { AccountSlots } from "../slots/AccountSlots.ts";
import type { SlotDirectories } from "../slots/SlotDirectories.ts";
import type { TdBindings } from "../TdBindings.ts";
import { TdError } from "../TdError.ts";
import type { TdRequests } from "../TdRequests.ts";
import type { AuthorizationState, AuthorizationWatch } from "./AuthorizationWatch.ts";
import { TdSessionRestoreException } from "./TdSessionRestoreException.ts";

export interface TdFreshSessionResult {
  readonly slot: number;
  /** The new session still waits for a code, a password or a registration. */
  readonly requiresInteractiveLogin: boolean;
}

const interactiveStates: readonly AuthorizationState["type"][] = [
  "authorizationStateWaitCode",
  "authorizationStateWaitPassword",
  "authorizationStateWaitRegistration",
];

/** Carries signed-in sessions out of their slot and into new ones. */
export class SessionStrings {
  constructor(
    private readonly platform: Platform,
    private readonly bindings: TdBindings,
    private readonly requests: TdRequests,
    private readonly slots: AccountSlots,
    private readonly directories: SlotDirectories,
    private readonly watch: AuthorizationWatch,
  ) {}

  /** The login itself: whoever has the text has the account. Never log it. */
  async export(slot: number, userId: number): Promise<string> {
    const { files, preferences, settings } = this.platform;
    const databaseFile = this.directories.databaseFile(slot);
    if (!(await files.exists(databaseFile))) {
      throw new Error(`No TDLib session file found for account slot ${slot}`);
    }
    if (!this.bindings.hasSessionStrings) throw new Error("TDLib session string backup is unavailable");
    const own = ApiCredentialsConfig.fromPrefs(preferences);
    const apiId = own.isUsable ? own.apiId : settings.apiId;
    const text = await this.bindings.exportSessionString(databaseFile, apiId, userId);
    if (text.trim() === "") throw new Error("TDLib session string backup is empty");
    const info = decodeSessionString(text);
    if (info.apiId !== apiId) {
      throw new Error(`TDLib session string API id mismatch: expected ${apiId}, got ${info.apiId}`);
    }
    checkUser(info.userId, userId);
    debugLog(
      `🔑 [Zelk] session string backup size: ${text.length} chars, 271 bytes, dc ${info.dcId}, user ${info.userId}`,
    );
    return text;
  }

  /** Makes the string's account active, in the slot that already has it or in a new one. */
  async restore(sessionString: string): Promise<number> {
    const text = sessionString.trim();
    if (text === "") throw new Error("sessionString is empty");
    const { userId } = decodeSessionString(text);
    const known = await this.readySlotOf(userId);
    if (known !== undefined) {
      this.slots.setActive(known);
      return known;
    }
    const { slot } = await this.create(
      async (target) => {
        await this.platform.files.makeDirectory(this.directories.database(target));
        await this.bindings.importSessionString(text, this.directories.databaseFile(target));
      },
      async (target, clientId) => {
        await this.watch.waitFor(
          clientId,
          `Timed out restoring account session for slot ${target}`,
          ({ type }) => {
            if (type === "authorizationStateReady") return true;
            if (type === "authorizationStateWaitPhoneNumber") {
              throw new Error(`Restored account session is not authorized for slot ${target}`);
            }
            if (
              interactiveStates.includes(type) ||
              type === "authorizationStateWaitOtherDeviceConfirmation"
            ) {
              throw new TdSessionRestoreException("Saved account session requires reauthorization");
            }
            return undefined;
          },
        );
        await this.watch.verifyStable(target, clientId, userId);
      },
    );
    return slot;
  }

  /** A second, independent session of a signed-in account: the old one approves the new one's QR login. */
  async createFresh(sourceSlot: number): Promise<TdFreshSessionResult> {
    const sourceClient = this.slots.clientId(sourceSlot);
    if (sourceClient === null) throw new Error("sourceSlot is not configured");
    const userId = await this.watch.userIdOf(sourceClient, 5_000);
    const { slot, result: isReady } = await this.create(
      async () => {},
      async (target, clientId) => {
        await this.watch.waitFor(clientId, "Timed out preparing QR login client", isReadyForQrLogin);
        await withTimeout(
          this.requests.query({ "@type": "requestQrCodeAuthentication", other_user_ids: [] }, clientId),
          10_000,
        );
        const link = await this.watch.waitFor(clientId, "Timed out waiting for QR login token", qrLinkOf);
        await withTimeout(
          this.requests.query({ "@type": "confirmQrCodeAuthentication", link }, sourceClient),
          20_000,
        );
        return this.awaitConfirmed(target, clientId, userId);
      },
    );
    return { slot, requiresInteractiveLogin: !isReady };
  }

  private async awaitConfirmed(slot: number, clientId: number, userId: number): Promise<boolean> {
    const isReady = await this.watch.waitFor(
      clientId,
      `Timed out creating fresh account session for slot ${slot}`,
      ({ type }) => {
        if (type === "authorizationStateReady") return true;
        if (interactiveStates.includes(type)) return false;
        if (type === "authorizationStateWaitPhoneNumber") {
          throw new Error(`Fresh account session is not authorized for slot ${slot}`);
        }
        return undefined;
      },
    );
    if (isReady) await this.watch.verifyStable(slot, clientId, userId);
    return isReady;
  }

  private async create<T>(
    prepare: (slot: number) => Promise<void>,
    complete: (slot: number, clientId: number) => Promise<T>,
  ) {
    try {
      return await this.slots.create(prepare, complete);
    } catch (error) {
      if (!isRequestAborted(error)) throw error;
      throw new TdSessionRestoreException("Saved account session is invalid or has been revoked", {
        cause: error,
      });
    }
  }

  private async readySlotOf(userId: number): Promise<number | undefined> {
    const isUsers = async (clientId: number) => {
      const { type } = await this.watch.stateOf(clientId, 2_000);
      return type === "authorizationStateReady" && (await this.watch.userIdOf(clientId, 3_000)) === userId;
    };
    const { open } = this.slots;
    const matches = await Promise.all(open.map(([, clientId]) => isUsers(clientId).catch(() => false)));
    return open[matches.indexOf(true)]?.[0];
  }
}

export function validateSessionString(sessionString: string, expectedUserId?: number): void {
  const { userId } = decodeSessionString(sessionString);
  if (expectedUserId !== undefined) checkUser(userId, expectedUserId);
}

function checkUser(userId: number, expected: number): void {
  if (userId !== expected) {
    throw new Error(`TDLib session string user mismatch: expected ${expected}, got ${userId}`);
  }
}

function isReadyForQrLogin({ type }: AuthorizationState): true | undefined {
  if (type === "authorizationStateReady") throw new Error("New account slot is already authorized");
  if (interactiveStates.includes(type)) {
    throw new Error(`New account slot is already in an interactive login state: ${type}`);
  }
  const isReady =
    type === "authorizationStateWaitPhoneNumber" || type === "authorizationStateWaitOtherDeviceConfirmation";
  return isReady || undefined;
}

function qrLinkOf({ type, link }: AuthorizationState): string | undefined {
  if (type === "authorizationStateReady") throw new Error("QR login target became ready before token relay");
  return type === "authorizationStateWaitOtherDeviceConfirmation" ? link || undefined : undefined;
}

function isRequestAborted(error: unknown): boolean {
  return (
    error instanceof TdError && error.code === 500 && error.message.toLowerCase().includes("request aborted")
  );
}
