import type { Chat } from "../../../../protocol/generated/td.ts";
import { ownRights } from "../../../people/ownRights.ts";
import type { People } from "../../../people/People.ts";

/** Whether Telegram keeps a draft there: only where the user can write. */
export function takesDraft({ id, type }: Chat, people: People): boolean {
  if (type["@type"] === "chatTypePrivate")
    return people.person(type.user_id)?.user.type["@type"] !== "userTypeDeleted";
  if (type["@type"] === "chatTypeSecret") return true;
  const group = people.group(id);
  const { isMember, canPost } = ownRights(group?.status);
  if (group?.["@type"] !== "supergroup") return isMember;
  return group.is_channel ? canPost : isMember || !group.join_to_send_messages;
}

/**
 * Whether a chat without a draft may have one all the same: TDLib keeps it to itself where the user can't write, and in a
 * forum as a whole. That of a secret chat no other device could have changed.
 */
export function hidesDraft(chat: Chat, people: People): boolean {
  const { type, view_as_topics } = chat;
  const isForum = view_as_topics && type["@type"] === "chatTypeSupergroup";
  return isForum || type["@type"] === "chatTypeSecret" || !takesDraft(chat, people);
}
