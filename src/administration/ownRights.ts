/*
 * Reduces a TDLib member status to four flags. Owners get all of them, administrators get what
 * their rights say, and members can at most change the info, if the chat lets its members do so.
 */
import type { ChatMemberStatus, chatPermissions } from "../../protocol/generated/td.ts";

export interface OwnRights {
  readonly isOwner: boolean;
  readonly canChangeInfo: boolean;
  readonly canRestrictMembers: boolean;
  readonly canPromoteMembers: boolean;
}

const none: OwnRights = {
  isOwner: false,
  canChangeInfo: false,
  canRestrictMembers: false,
  canPromoteMembers: false,
};

/** What the user may do in a group or channel, by their status and by what all members may do. */
export function ownRights(
  status: ChatMemberStatus | undefined,
  { can_change_info: canChangeInfo }: Pick<chatPermissions, "can_change_info">,
): OwnRights {
  switch (status?.["@type"]) {
    case "chatMemberStatusCreator":
      return { isOwner: true, canChangeInfo: true, canRestrictMembers: true, canPromoteMembers: true };
    case "chatMemberStatusAdministrator":
      // A permission that all members have counts for administrators, too: with `can_change_info`
      // false in their rights but true for the chat, the result is true.
      return {
        isOwner: false,
        canChangeInfo: status.rights.can_change_info || canChangeInfo,
        canRestrictMembers: status.rights.can_restrict_members,
        canPromoteMembers: status.rights.can_promote_members,
      };
    case "chatMemberStatusMember":
      return { ...none, canChangeInfo };
    case "chatMemberStatusRestricted":
      // All three must hold, because TDLib keeps this status for people who have left: a permitted
      // change with `is_member` false still gives false.
      return {
        ...none,
        canChangeInfo: canChangeInfo && status.is_member && status.permissions.can_change_info,
      };
    // Covers an unknown status as well as people who left or were banned.
    default:
      return none;
  }
}
