import type { supergroup, user } from "../../../../protocol/generated/td.ts";
import { reportError } from "../../../base/reportError.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/**
 * A chat that Telegram closed for a violation of its terms of service. Only Telegram itself says so, in an
 * error or in what it tells of the chat: anybody can write such a sentence into a message.
 */
export class Restriction {
  constructor(private readonly state: ConversationState) {}

  noteError(error: unknown): void {
    if (!(error instanceof TdError)) {
      if (!(error instanceof TdLostError)) reportError(error);
      return;
    }
    const text = normalized(error.message);
    if (saysRestricted(text) || text.includes("chat_restricted") || text.includes("channel_restricted")) {
      this.close();
    }
  }

  /** Reads what TDLib tells of a supergroup or user. */
  noteOwner({ restriction_info: info }: supergroup | user): void {
    if (info && saysRestricted(normalized(info.restriction_reason))) this.close();
  }

  private close(): void {
    const { state } = this;
    if (state.isTosRestricted) return;
    state.isTosRestricted = true;
    state.window.clear();
    state.olderEnd = { state: "complete" };
    state.newerEnd = { state: "complete" };
    state.canSendMessages = false;
    state.canJoin = false;
    state.isMember = true;
    state.composerNotice = AppStrings.t("chatRestrictedTelegramTosMessage");
    state.notifySoon();
  }
}

const normalized = (text: string): string => text.toLowerCase().replaceAll("’", "'");

function saysRestricted(text: string): boolean {
  const isClosed = text.includes("can't be displayed") || text.includes("cannot be displayed");
  return isClosed && (text.includes("terms of service") || text.includes("violated telegram"));
}
