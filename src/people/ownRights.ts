import type { ChatMemberStatus, chatPermissions } from "../../protocol/generated/td.ts";
import { isJoinedMemberStatus } from "./Group.ts";

export interface OwnRights {
  readonly isMember: boolean;
  readonly isOwner: boolean;
  /** Owner or administrator. */
  readonly canManageChat: boolean;
  readonly canChangeInfo: boolean;
  /** What stays with the administrators, also where all members may change the group's name. */
  readonly canChangeSettings: boolean;
  readonly canInviteUsers: boolean;
  readonly canRestrictMembers: boolean;
  readonly canPromoteMembers: boolean;
  /** In a channel, where only some may. */
  readonly canPost: boolean;
}

const none: OwnRights = {
  isMember: false,
  isOwner: false,
  canManageChat: false,
  canChangeInfo: false,
  canChangeSettings: false,
  canInviteUsers: false,
  canRestrictMembers: false,
  canPromoteMembers: false,
  canPost: false,
};

const all: OwnRights = {
  isMember: true,
  isOwner: true,
  canManageChat: true,
  canChangeInfo: true,
  canChangeSettings: true,
  canInviteUsers: true,
  canRestrictMembers: true,
  canPromoteMembers: true,
  canPost: true,
};

type Permissions = Pick<chatPermissions, "can_change_info" | "can_invite_users">;

/** What the user may do in a group or channel, by their status there and by what all members may do. */
export function ownRights(
  status: ChatMemberStatus | undefined,
  membersMay: Partial<Permissions> = {},
): OwnRights {
  if (!status || !isJoinedMemberStatus(status)) return none;
  const { can_change_info = false, can_invite_users = false } = membersMay;
  const member = {
    ...none,
    isMember: true,
    canChangeInfo: can_change_info,
    canInviteUsers: can_invite_users,
  };
  switch (status["@type"]) {
    case "chatMemberStatusCreator":
      return all;
    case "chatMemberStatusAdministrator":
      return {
        isMember: true,
        isOwner: false,
        canManageChat: true,
        canChangeInfo: status.rights.can_change_info || can_change_info,
        canChangeSettings: status.rights.can_change_info,
        canInviteUsers: status.rights.can_invite_users || can_invite_users,
        canRestrictMembers: status.rights.can_restrict_members,
        canPromoteMembers: status.rights.can_promote_members,
        canPost: status.rights.can_post_messages,
      };
    case "chatMemberStatusRestricted":
      return {
        ...member,
        canChangeInfo: can_change_info && status.permissions.can_change_info,
        canInviteUsers: can_invite_users && status.permissions.can_invite_users,
      };
    default:
      return member;
  }
}
