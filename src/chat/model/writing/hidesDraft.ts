import type { Chat } from "../../../../protocol/generated/td.ts";
import { ownRights } from "../../../people/ownRights.ts";
import type { People } from "../../../people/People.ts";

/**
 * Whether a chat without a draft may have one all the same: TDLib keeps it to itself where the user can't write, and in a
 * forum as a whole.
 */
export function hidesDraft({ id, type, view_as_topics }: Chat, people: People): boolean {
  switch (type["@type"]) {
    case "chatTypePrivate":
      return people.person(type.user_id)?.user.type["@type"] === "userTypeDeleted";
    // No other device could have changed it.
    case "chatTypeSecret":
      return true;
  }
  const group = people.group(id);
  const { isMember, canPost } = ownRights(group?.status);
  if (group?.["@type"] !== "supergroup") return !isMember;
  return view_as_topics || !(group.is_channel ? canPost : isMember || !group.join_to_send_messages);
}
