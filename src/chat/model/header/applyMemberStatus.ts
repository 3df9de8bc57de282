import { AppStrings } from "../../../l10n/AppStrings.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { mayWrite } from "./applyChat.ts";

type Rights = Pick<
  ConversationState,
  "isMember" | "canSendMessages" | "canDeleteMessages" | "canJoin" | "composerNotice"
>;

const full: Rights = {
  isMember: true,
  canSendMessages: true,
  canDeleteMessages: false,
  canJoin: false,
  composerNotice: "",
};

/** What the user may do in a group or channel, by the user's own place in it. */
export function applyMemberStatus(state: ConversationState, status: TdObject | undefined): void {
  const rights = rightsOf(state, status);
  if (rights && !state.isTosRestricted) Object.assign(state, rights);
}

function rightsOf(state: ConversationState, status: TdObject | undefined): Rights | undefined {
  switch (status?.["@type"]) {
    case "chatMemberStatusCreator":
      return { ...full, canDeleteMessages: true };
    case "chatMemberStatusAdministrator": {
      const rights = TdJson.obj(status, "rights") ?? {};
      return { ...full, canDeleteMessages: TdJson.boolean(rights, "can_delete_messages") ?? false };
    }
    case "chatMemberStatusMember":
      if (state.isChannel) return silent("chatAdminsOnlyPosting");
      return state.canSendBasicMessages ? full : silent("chatAllMembersMuted");
    case "chatMemberStatusRestricted": {
      const isMember = TdJson.boolean(status, "is_member") ?? true;
      const canSend = mayWrite(TdJson.obj(status, "permissions")) ?? false;
      return { ...(canSend ? full : silent("chatYouAreMuted")), isMember, canJoin: !isMember };
    }
    case "chatMemberStatusLeft":
      return { ...full, isMember: false, canSendMessages: false, canJoin: true };
    case "chatMemberStatusBanned":
      return { ...silent("chatYouWereRemovedFromGroup"), isMember: false };
    default:
      return undefined;
  }
}

function silent(notice: Parameters<typeof AppStrings.t>[0]): Rights {
  return { ...full, canSendMessages: false, composerNotice: AppStrings.t(notice) };
}
