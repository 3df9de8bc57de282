import type { ChatMemberStatus, chatPermissions } from "../../protocol/generated/td.ts";
import { groupText } from "../l10n/groupText.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { type Group, isJoinedMemberStatus } from "./Group.ts";
import { managesTopics } from "./managesTopics.ts";
import type { People } from "./People.ts";

/** What the user may send somewhere. */
interface WritingRights {
  /** Why nothing at all may be sent there. */
  readonly hurdle?: TextKey;
  /** What may be sent; undefined for everything. */
  readonly permissions?: Partial<chatPermissions>;
}

/** Where in a chat something is to go. */
export interface WritingPlace {
  /** The topic of a forum. */
  readonly topic?: { readonly isClosed: boolean; readonly isOwn: boolean };
  /** An answer in the comments of a post or of another message. Some groups take it from people who haven't joined. */
  readonly isComment?: boolean;
}

type Directory = Pick<People, "group" | "isBlocked" | "permissions" | "person" | "secretChatState">;

/**
 * Whether the user may write in a chat, what, and why not: everything that sends or offers to send goes by this. `status`
 * is the user's own in a group, if it is newer than what TDLib has told.
 */
export function writingRights(
  people: Directory,
  chatId: number,
  place: WritingPlace = {},
  status = people.group(chatId)?.status,
): WritingRights {
  const group = people.group(chatId);
  if (!status) return { hurdle: hurdleOfChat(people, chatId) };
  const rights = rightsInGroup(group, status, people.permissions(chatId), place);
  const { topic } = place;
  if (rights.hurdle || !topic?.isClosed || topic.isOwn || managesTopics(status)) return rights;
  return { hurdle: "chatTopicClosed" };
}

/** Of a chat with a single person. */
function hurdleOfChat(people: Directory, chatId: number): TextKey | undefined {
  switch (people.secretChatState(chatId)?.["@type"]) {
    case "secretChatStatePending":
      return "secretChatPending";
    case "secretChatStateClosed":
      return "secretChatClosed";
  }
  if (people.person(chatId)?.user.type["@type"] === "userTypeDeleted") return "refusedToDeleted";
  if (people.isBlocked(chatId)) return "refusedToBlocked";
  return isSilent(people.permissions(chatId)) ? "chatCannotSendMessages" : undefined;
}

function rightsInGroup(
  group: Group | undefined,
  status: ChatMemberStatus,
  membersMay: Partial<chatPermissions> | undefined,
  { isComment }: WritingPlace,
): WritingRights {
  const isSupergroup = group?.["@type"] === "supergroup";
  const isChannel = isSupergroup && group.is_channel;
  // To TDLib everybody was removed from it.
  if (group?.["@type"] === "basicGroup" && group.upgraded_to_supergroup_id)
    return { hurdle: "tdMessageGroupUpgraded" };
  if (status["@type"] === "chatMemberStatusBanned")
    return { hurdle: groupText("chatYouWereRemovedFromGroup", isChannel) };
  if (!isJoinedMemberStatus(status)) {
    const isOpen = isSupergroup && !group.join_to_send_messages;
    if (isChannel || !isOpen || !(isComment || group.is_direct_messages_group))
      return { hurdle: isChannel ? "chatAdminsOnlyPosting" : "chatJoinToWrite" };
  }
  switch (status["@type"]) {
    case "chatMemberStatusCreator":
      return {};
    case "chatMemberStatusAdministrator":
      return isChannel && !status.rights.can_post_messages ? { hurdle: "chatAdminsOnlyPosting" } : {};
    case "chatMemberStatusRestricted": {
      const { permissions } = status;
      const both =
        membersMay && sendingRights.map((right) => [right, permissions[right] && membersMay[right]]);
      return within(both ? Object.fromEntries(both) : permissions, "chatYouAreMuted");
    }
    default:
      return isChannel ? { hurdle: "chatAdminsOnlyPosting" } : within(membersMay, "chatAllMembersMuted");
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

const isSilent = (permissions: Partial<chatPermissions> | undefined) =>
  permissions !== undefined && !sendingRights.some((right) => permissions[right]);

/** The hurdle stands where nothing at all may be sent. */
const within = (permissions: Partial<chatPermissions> | undefined, hurdle: TextKey): WritingRights =>
  isSilent(permissions) ? { hurdle } : { permissions };
