import type {
  basicGroup,
  basicGroupFullInfo,
  ChatMemberStatus,
  supergroup,
  supergroupFullInfo,
} from "../../protocol/generated/td.ts";

/** What TDLib tells of the group or channel behind a chat. */
export type Group = basicGroup | supergroup;

export type GroupInfo = basicGroupFullInfo | supergroupFullInfo;

/** Whether the user is the owner or one of the administrators. */
export function isAdministrator(status: ChatMemberStatus | undefined): boolean {
  return (
    status?.["@type"] === "chatMemberStatusCreator" || status?.["@type"] === "chatMemberStatusAdministrator"
  );
}

/** Whether the user belongs to a group or channel. What isn't plainly said counts as joined. */
export function isJoinedMemberStatus(status: ChatMemberStatus | undefined): boolean {
  switch (status?.["@type"]) {
    // An owner can leave too, and stays the owner for a while.
    case "chatMemberStatusCreator":
      return status.is_member ?? true;
    case "chatMemberStatusRestricted":
      return status.is_member ?? false;
    case "chatMemberStatusLeft":
    case "chatMemberStatusBanned":
      return false;
    default:
      return true;
  }
}
