import type { ChatMemberStatus } from "../../../protocol/generated/td.ts";
import { isJoinedStatus } from "../../people/Group.ts";

export interface OwnRights {
  readonly isMember: boolean;
  /** Owner or administrator. */
  readonly canManageChat: boolean;
  readonly canChangeInfo: boolean;
  readonly canInviteUsers: boolean;
  readonly canRestrictMembers: boolean;
}

const none: OwnRights = {
  isMember: false,
  canManageChat: false,
  canChangeInfo: false,
  canInviteUsers: false,
  canRestrictMembers: false,
};

/** What the user may do in a group or channel, by their place there and by what all members may do. */
export function ownRights(status: ChatMemberStatus | undefined, canAllInvite: boolean): OwnRights {
  if (!status || !isJoinedStatus(status)) return none;
  const member = { ...none, isMember: true };
  switch (status["@type"]) {
    case "chatMemberStatusCreator":
      return {
        isMember: true,
        canManageChat: true,
        canChangeInfo: true,
        canInviteUsers: true,
        canRestrictMembers: true,
      };
    case "chatMemberStatusAdministrator":
      return {
        isMember: true,
        canManageChat: true,
        canChangeInfo: status.rights.can_change_info,
        canInviteUsers: status.rights.can_invite_users,
        canRestrictMembers: status.rights.can_restrict_members,
      };
    case "chatMemberStatusRestricted":
      return { ...member, canInviteUsers: canAllInvite && status.permissions.can_invite_users };
    default:
      return { ...member, canInviteUsers: canAllInvite };
  }
}
