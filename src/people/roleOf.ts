import type { ChatMemberStatus } from "../../protocol/generated/td.ts";
import type { MemberRole } from "../records/MemberRole.ts";

/** What somebody is in a group or channel, by what TDLib tells of them. */
export function roleOf(status: ChatMemberStatus | undefined): MemberRole {
  if (status?.["@type"] === "chatMemberStatusCreator") return "owner";
  return status?.["@type"] === "chatMemberStatusAdministrator" ? "admin" : "member";
}
