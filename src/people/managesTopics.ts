import type { ChatMemberStatus } from "../../protocol/generated/td.ts";

/** Whether somebody may pin, close and reopen a forum's topics, and write in closed ones. */
export function managesTopics(status: ChatMemberStatus | undefined): boolean {
  if (status?.["@type"] === "chatMemberStatusCreator") return true;
  return status?.["@type"] === "chatMemberStatusAdministrator" && status.rights.can_manage_topics;
}
