import type { ChatMemberStatus } from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { isJoinedStatus } from "../../../people/Group.ts";
import { managesTopics } from "../../../people/managesTopics.ts";
import type { ConversationState } from "../state/ConversationState.ts";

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

const left: Rights = { ...full, isMember: false, canSendMessages: false, canJoin: true };

/** What the user may do in a group or channel, by the user's own place in it. */
export function applyMemberStatus(state: ConversationState, status: ChatMemberStatus): void {
  if (state.isTosRestricted) return;
  const rights = rightsOf(state, status);
  const isShut = state.topic?.isClosed && !state.topic.isOwn && !managesTopics(status);
  Object.assign(state, rights, isShut && rights.canSendMessages && closed());
}

const closed = () => ({
  canSendMessages: false,
  composerNotice: AppStrings.t("chatTopicClosed"),
});

function rightsOf(state: ConversationState, status: ChatMemberStatus): Rights {
  switch (status["@type"]) {
    case "chatMemberStatusCreator":
      return isJoinedStatus(status) ? { ...full, canDeleteMessages: true } : left;
    case "chatMemberStatusAdministrator":
      return { ...full, canDeleteMessages: status.rights.can_delete_messages };
    case "chatMemberStatusMember":
      if (state.isChannel) return silent("chatAdminsOnlyPosting");
      return state.canSendBasicMessages ? full : silent("chatAllMembersMuted");
    case "chatMemberStatusRestricted": {
      const { is_member: isMember, permissions } = status;
      return {
        ...(permissions.can_send_basic_messages ? full : silent("chatYouAreMuted")),
        isMember,
        canJoin: !isMember,
      };
    }
    case "chatMemberStatusLeft":
      return left;
    case "chatMemberStatusBanned":
      return { ...silent("chatYouWereRemovedFromGroup"), isMember: false };
  }
}

function silent(notice: Parameters<typeof AppStrings.t>[0]): Rights {
  return { ...full, canSendMessages: false, composerNotice: AppStrings.t(notice) };
}
