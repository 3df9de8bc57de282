import type { ChatMemberStatus } from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { isJoinedMemberStatus } from "../../../people/Group.ts";
import { managesTopics } from "../../../people/managesTopics.ts";
import type { ConversationState } from "../state/ConversationState.ts";

type Rights = Pick<
  ConversationState,
  "isMember" | "canSendMessages" | "permissions" | "canDeleteMessages" | "canJoin" | "composerNotice"
>;

const full: Rights = {
  isMember: true,
  canSendMessages: true,
  permissions: undefined,
  canDeleteMessages: false,
  canJoin: false,
  composerNotice: "",
};

const left: Rights = { ...full, isMember: false, canSendMessages: false, canJoin: true };

/** What the user may do in a group or channel, by the user's own status in it. */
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
      return isJoinedMemberStatus(status) ? { ...full, canDeleteMessages: true } : left;
    case "chatMemberStatusAdministrator": {
      const { can_delete_messages: canDeleteMessages, can_post_messages } = status.rights;
      const mayWrite = !state.isChannel || can_post_messages;
      return { ...(mayWrite ? full : silent("chatAdminsOnlyPosting")), canDeleteMessages };
    }
    case "chatMemberStatusMember":
      if (state.isChannel) return silent("chatAdminsOnlyPosting");
      return within(state.memberPermissions, "chatAllMembersMuted");
    case "chatMemberStatusRestricted": {
      const { is_member: isMember, permissions } = status;
      const members = state.memberPermissions;
      const both = members && sendingRights.map((right) => [right, permissions[right] && members[right]]);
      return {
        ...within(both ? Object.fromEntries(both) : permissions, "chatYouAreMuted"),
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

const sendingRights = [
  "can_send_basic_messages",
  "can_send_audios",
  "can_send_documents",
  "can_send_photos",
  "can_send_videos",
  "can_send_video_notes",
  "can_send_voice_notes",
  "can_send_polls",
  "can_send_other_messages",
] as const;

/** The notice stands where nothing at all may be sent. */
function within(permissions: Rights["permissions"], notice: Parameters<typeof silent>[0]): Rights {
  const isSilent = permissions && !sendingRights.some((right) => permissions[right]);
  return isSilent ? silent(notice) : { ...full, permissions };
}

function silent(notice: Parameters<typeof AppStrings.t>[0]): Rights {
  return { ...full, canSendMessages: false, composerNotice: AppStrings.t(notice) };
}
