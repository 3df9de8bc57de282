/*
 * Invents an event log for a group's administrators to browse. A table of sample actions, one for
 * each kind the protocol knows, is built anew for every round with other people in it, and each
 * action is wrapped in an event whose id, date and actor follow from its overall place. Places
 * count from the newest event backwards, through all the kinds of one round before the next
 * begins. Members, title, description and permissions come from the chat itself, so the log fits
 * the group it is shown for.
 */
import type * as td from "../../protocol/generated/td.ts";
import { chatPhoto, square } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import type { Chat } from "../state/Chat.ts";
import { bannedStatus, helperStatus, ordinaryMember, userIdOf } from "../state/members.ts";
import type { World } from "../state/World.ts";
import { fromUser, message } from "./message.ts";

/**
 * The fields of one kind of action without its tag, which the table's key already carries.
 */
type Action<K> = Omit<Extract<td.ChatEventAction, { "@type": K }>, "@type">;
/**
 * Demands an entry for each kind in the protocol's union. When the generated types gain a kind,
 * this file stops compiling until a sample is added, so the log can't silently miss one.
 */
type Samples = { readonly [K in td.ChatEventAction["@type"]]: Action<K> };

/**
 * Repeats the whole table, which makes the log long enough to hold each kind three times.
 */
const rounds = 3;

/** What happened in a group before the program began, the newest first: each kind of event some times. */
export function pastEvents(world: World, chat: Chat): td.chatEvent[] {
  const users = chat.members.list.map(({ member_id }) => userIdOf(member_id));
  // Wraps round the member list, so any index is valid. In a group without listed members the
  // remainder is NaN, the lookup finds nothing, and the user's own id stands in.
  const userAt = (index: number) => users[index % users.length] ?? world.users.me;
  const end = world.now() - 600;
  return Array.from({ length: rounds }, (_, round) => {
    // The two people shift by one each round: members 1 and 2 in the first, 2 and 3 in the second.
    // In a group of two they wrap, giving 1 and 0, then 0 and 1. Object.entries keeps the order in
    // which the samples are written, so that order is the order of the log.
    const actions = Object.entries(samples(world, chat, userAt(round + 1), userAt(round + 2)));
    return actions.map(([type, fields], index): td.chatEvent => {
      // Runs on across rounds without gaps, which keeps ids unique and dates strictly falling.
      const place = round * actions.length + index;
      // Place 4 gets id 899996, a date 4 * 900 = 3,600 seconds before end, and member 4. Places
      // divisible by 3 go to the first member, who therefore appears most regularly. The cast is
      // needed because Object.entries loses the link between a type and its fields.
      return {
        "@type": "chatEvent",
        id: String(900_000 - place),
        date: end - place * 900,
        member_id: fromUser(userAt(place % 3 === 0 ? 0 : place)),
        action: { "@type": type, ...fields } as td.ChatEventAction,
      };
    });
  }).flat();
}

/**
 * The first person is mostly the one acted upon, the second the one who approves requests and
 * creates links and topics.
 */
function samples(world: World, chat: Chat, user_id: number, other: number): Samples {
  // Makes a message for the log alone; it isn't put into the chat's history. All of them share one
  // id and a date 25 hours back, so neither can tell two samples apart.
  const said = (text: string) =>
    message({
      id: 2 ** 20,
      chat_id: chat.id,
      sender_id: fromUser(user_id),
      date: world.now() - 90_000,
      content: {
        "@type": "messageText",
        text: { "@type": "formattedText", text, entities: [] },
      },
    });
  // One link object serves all the events about links, including both sides of the edit.
  const invite_link = make<td.chatInviteLink>({
    "@type": "chatInviteLink",
    invite_link: "https://t.me/+pastZelk",
    creator_user_id: other,
  });
  // Every sample topic has the id 3, so creating, renaming and closing Bicycles read as the life
  // of one topic. The state is spread last and can override any field above it.
  const topic = (name: string, state: Partial<td.forumTopicInfo> = {}) =>
    make<td.forumTopicInfo>({
      "@type": "forumTopicInfo",
      chat_id: chat.id,
      forum_topic_id: 3,
      name,
      icon: { "@type": "forumTopicIcon", color: 0x6fb9f0, custom_emoji_id: "0" },
      creator_id: fromUser(other),
      ...state,
    });
  // The current values become the new side of a change, so the log ends at what the chat shows
  // now. Permissions fill both sides, and that event therefore carries no difference.
  const { permissions, title } = chat.record;
  // Some actions want a message sender and others a bare user id; both forms refer to the same
  // person.
  const participant_id = fromUser(user_id);
  // Actions with an empty object need no field beyond their tag: joining and leaving, for
  // instance, are told by the event's own member_id.
  return {
    chatEventMessageEdited: { old_message: said("At six"), new_message: said("At seven") },
    chatEventMessageDeleted: {
      message: said("Cheap watches!"),
      can_report_anti_spam_false_positive: false,
    },
    chatEventMessagePinned: { message: said("The plumber comes on Friday") },
    chatEventMessageUnpinned: { message: said("The plumber comes on Friday") },
    chatEventPollStopped: { message: said("Which colour?") },
    chatEventMemberJoined: {},
    chatEventMemberJoinedByInviteLink: { invite_link, via_chat_folder_invite_link: false },
    chatEventMemberJoinedByRequest: { approver_user_id: other, invite_link },
    chatEventMemberInvited: { user_id, status: ordinaryMember },
    chatEventMemberLeft: {},
    chatEventMemberPromoted: { user_id, old_status: ordinaryMember, new_status: helperStatus },
    chatEventMemberRestricted: {
      member_id: participant_id,
      old_status: ordinaryMember,
      new_status: bannedStatus,
    },
    chatEventMemberTagChanged: { user_id, old_tag: "", new_tag: "Key keeper" },
    chatEventMemberSubscriptionExtended: {
      user_id,
      old_status: ordinaryMember,
      new_status: ordinaryMember,
    },
    chatEventAvailableReactionsChanged: {
      old_available_reactions: { "@type": "chatAvailableReactionsAll", max_reaction_count: 11 },
      new_available_reactions: { "@type": "chatAvailableReactionsAll", max_reaction_count: 3 },
    },
    chatEventBackgroundChanged: {},
    chatEventDescriptionChanged: { old_description: "", new_description: chat.description },
    chatEventEmojiStatusChanged: {},
    chatEventLinkedChatChanged: { old_linked_chat_id: 0, new_linked_chat_id: chat.id },
    chatEventLocationChanged: {},
    chatEventMessageAutoDeleteTimeChanged: {
      old_message_auto_delete_time: 0,
      new_message_auto_delete_time: 86_400,
    },
    chatEventPermissionsChanged: { old_permissions: permissions, new_permissions: permissions },
    chatEventPhotoChanged: { new_photo: chatPhoto(world.files, square("lake"), world.now()) },
    chatEventSlowModeDelayChanged: { old_slow_mode_delay: 0, new_slow_mode_delay: 30 },
    chatEventStickerSetChanged: { old_sticker_set_id: "0", new_sticker_set_id: "1" },
    chatEventCustomEmojiStickerSetChanged: { old_sticker_set_id: "0", new_sticker_set_id: "1" },
    chatEventTitleChanged: { old_title: "Canal Street", new_title: title },
    chatEventUsernameChanged: { old_username: "", new_username: "canalstreet" },
    chatEventActiveUsernamesChanged: { old_usernames: [], new_usernames: ["canalstreet"] },
    chatEventAccentColorChanged: {
      old_accent_color_id: 0,
      old_background_custom_emoji_id: "0",
      new_accent_color_id: 3,
      new_background_custom_emoji_id: "0",
    },
    chatEventProfileAccentColorChanged: {
      old_profile_accent_color_id: 0,
      old_profile_background_custom_emoji_id: "0",
      new_profile_accent_color_id: 3,
      new_profile_background_custom_emoji_id: "0",
    },
    chatEventHasProtectedContentToggled: { has_protected_content: true },
    chatEventInvitesToggled: { can_invite_users: true },
    chatEventIsAllHistoryAvailableToggled: { is_all_history_available: true },
    chatEventHasAggressiveAntiSpamEnabledToggled: { has_aggressive_anti_spam_enabled: false },
    chatEventSignMessagesToggled: { sign_messages: true },
    chatEventShowMessageSenderToggled: { show_message_sender: false },
    chatEventAutomaticTranslationToggled: { has_automatic_translation: true },
    chatEventInviteLinkEdited: { old_invite_link: invite_link, new_invite_link: invite_link },
    chatEventInviteLinkRevoked: { invite_link },
    chatEventInviteLinkDeleted: { invite_link },
    chatEventVideoChatCreated: { group_call_id: 1 },
    chatEventVideoChatEnded: { group_call_id: 1 },
    chatEventVideoChatMuteNewParticipantsToggled: { mute_new_participants: true },
    chatEventVideoChatParticipantIsMutedToggled: { participant_id, is_muted: true },
    chatEventVideoChatParticipantVolumeLevelChanged: { participant_id, volume_level: 5_000 },
    chatEventIsForumToggled: { is_forum: true },
    chatEventForumTopicCreated: { topic_info: topic("Bicycles") },
    chatEventForumTopicEdited: { old_topic_info: topic("Bikes"), new_topic_info: topic("Bicycles") },
    chatEventForumTopicToggleIsClosed: { topic_info: topic("Bicycles", { is_closed: true }) },
    chatEventForumTopicToggleIsHidden: { topic_info: topic("General", { is_hidden: true }) },
    chatEventForumTopicDeleted: { topic_info: topic("Lost gloves") },
    chatEventForumTopicPinned: { new_topic_info: topic("Bicycles") },
  };
}
