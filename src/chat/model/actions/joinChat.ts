import { declinedJoining } from "../../../l10n/refusalText.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";

/** Joins a group or channel. False when somebody there has to agree first. */
export async function joinChat(td: TdAccount, chat_id: number): Promise<boolean> {
  const reply = await td.query({ "@type": "joinChat", chat_id });
  switch (reply["@type"]) {
    case "chatJoinResultDeclined":
      throw new TdError(0, declinedJoining);
    case "chatJoinResultRequestSent":
    case "chatJoinResultGuardBotApprovalRequired":
      return false;
    default:
      return true;
  }
}
