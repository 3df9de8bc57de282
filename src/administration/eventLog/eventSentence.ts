/*
 * Turns a chat event into a sentence, split into parts that tell names from plain words. The
 * action's type picks a teller from a table, which returns a text key and whom or what the action
 * concerns. Then eventSentence looks up the names and fills them into the localized text. Tellers
 * return ids rather than names, so that all name lookups stay in one place.
 */
import type { ChatEventAction, ChatMemberStatus, chatEvent } from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { named } from "../../l10n/named.ts";
import { type SentencePart, sentenceParts } from "../../l10n/sentenceParts.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { People } from "../../people/People.ts";
import { roleOf } from "../../people/roleOf.ts";
import { senderId } from "../../records/senderId.ts";
import { TDParse } from "../../records/TDParse.ts";

/**
 * What a teller returns. At most one of "to" and "what" is useful, since "to" wins when both are
 * set.
 */
interface Told {
  readonly key: TextKey;
  /** Instead of the one who acted. */
  readonly subject?: number;
  /** To whom it was done: a user's id, or a chat's when below 0. */
  readonly to?: number;
  /** What it was done to, when that is nobody. */
  readonly what?: string;
}

/**
 * Narrows the union to the one action with this type, so each teller sees just its own fields.
 */
type Action<K> = Extract<ChatEventAction, { readonly "@type": K }>;

/**
 * For actions whose sentence needs nothing but the actor. It returns a function, to be put in the
 * table as it is.
 */
const told = (key: TextKey) => (): Told => ({ key });

/**
 * The setting is itself a text key. It is translated here and then fills the place of the object,
 * so one pair of sentences serves every setting.
 */
const toggled = (setting: TextKey, isOn: boolean): Told => ({
  key: isOn ? "eventLogTurnedOn" : "eventLogTurnedOff",
  what: AppStrings.t(setting),
});

const onTopic = (key: TextKey, topic: { readonly name: string }): Told => ({ key, what: topic.name });

/**
 * Whatever roleOf doesn't call "member" counts, not just the administrator status.
 */
const isAdmin = (status: ChatMemberStatus) => roleOf(status) !== "member";

/** What each action is in words; a new one of TDLib's doesn't compile until it has its line. */
const tellers: {
  readonly [K in ChatEventAction["@type"]]: (action: Action<K>, actor: number) => Told;
} = {
  chatEventMessageEdited: told("eventLogEditedMessage"),
  // Names the author only when somebody else deleted the message: if 7 deletes a message of 9,
  // "to" is 9; if 9 does it, the shorter sentence is used.
  chatEventMessageDeleted: ({ message }, actor) => {
    const author = senderId(message.sender_id);
    return author === actor
      ? { key: "eventLogDeletedMessage" }
      : { key: "eventLogDeletedMessageOf", to: author };
  },
  chatEventMessagePinned: told("eventLogPinnedMessage"),
  chatEventMessageUnpinned: told("eventLogUnpinnedMessage"),
  chatEventPollStopped: told("eventLogStoppedPoll"),

  chatEventMemberJoined: told("eventLogJoined"),
  chatEventMemberJoinedByInviteLink: told("eventLogJoinedByLink"),
  // An id of 0 means no approver to name, so this falls back to the plain sentence for joining.
  chatEventMemberJoinedByRequest: ({ approver_user_id }) =>
    approver_user_id ? { key: "eventLogJoinedByRequest", to: approver_user_id } : { key: "eventLogJoined" },
  chatEventMemberInvited: ({ user_id }) => ({ key: "eventLogAdded", to: user_id }),
  chatEventMemberLeft: told("eventLogLeft"),
  chatEventMemberPromoted: ({ user_id, old_status, new_status }) => ({
    key: promotionKey(old_status, new_status),
    to: user_id,
  }),
  chatEventMemberRestricted: ({ member_id, old_status, new_status }) => ({
    key: restrictionKey(old_status, new_status),
    to: senderId(member_id),
  }),
  chatEventMemberTagChanged: ({ user_id }) => ({ key: "eventLogChangedTag", to: user_id }),
  // The sentence is about the member whose subscription it is, so that member replaces the actor
  // as its subject.
  chatEventMemberSubscriptionExtended: ({ user_id }) => ({
    key: "eventLogExtendedSubscription",
    subject: user_id,
  }),

  chatEventAvailableReactionsChanged: told("eventLogChangedReactions"),
  chatEventBackgroundChanged: told("eventLogChangedBackground"),
  chatEventDescriptionChanged: told("eventLogChangedDescription"),
  chatEventEmojiStatusChanged: told("eventLogChangedEmojiStatus"),
  // A new id of 0 means the link was removed. Only the old id can then say which chat it was.
  chatEventLinkedChatChanged: ({ old_linked_chat_id, new_linked_chat_id }) =>
    new_linked_chat_id
      ? { key: "eventLogLinkedChat", to: new_linked_chat_id }
      : { key: "eventLogUnlinkedChat", to: old_linked_chat_id },
  chatEventLocationChanged: told("eventLogChangedLocation"),
  chatEventMessageAutoDeleteTimeChanged: told("eventLogChangedAutoDelete"),
  chatEventPermissionsChanged: told("eventLogChangedPermissions"),
  // Without a new photo the event tells of a removal.
  chatEventPhotoChanged: ({ new_photo }) => ({
    key: new_photo ? "eventLogChangedPhoto" : "eventLogRemovedPhoto",
  }),
  chatEventSlowModeDelayChanged: told("eventLogChangedSlowMode"),
  chatEventStickerSetChanged: told("eventLogChangedStickers"),
  chatEventCustomEmojiStickerSetChanged: told("eventLogChangedEmoji"),
  chatEventTitleChanged: ({ new_title }) => ({ key: "eventLogChangedTitle", what: new_title }),
  chatEventUsernameChanged: told("eventLogChangedUsername"),
  chatEventActiveUsernamesChanged: told("eventLogChangedUsername"),
  chatEventAccentColorChanged: told("eventLogChangedColor"),
  chatEventProfileAccentColorChanged: told("eventLogChangedColor"),

  chatEventHasProtectedContentToggled: ({ has_protected_content }) =>
    toggled("eventLogSettingProtectedContent", has_protected_content),
  chatEventInvitesToggled: ({ can_invite_users }) => toggled("eventLogSettingInvites", can_invite_users),
  chatEventIsAllHistoryAvailableToggled: ({ is_all_history_available }) =>
    toggled("eventLogSettingHistory", is_all_history_available),
  chatEventHasAggressiveAntiSpamEnabledToggled: ({ has_aggressive_anti_spam_enabled }) =>
    toggled("eventLogSettingAntiSpam", has_aggressive_anti_spam_enabled),
  chatEventSignMessagesToggled: ({ sign_messages }) => toggled("eventLogSettingSignatures", sign_messages),
  chatEventShowMessageSenderToggled: ({ show_message_sender }) =>
    toggled("eventLogSettingAuthors", show_message_sender),
  chatEventAutomaticTranslationToggled: ({ has_automatic_translation }) =>
    toggled("eventLogSettingTranslation", has_automatic_translation),

  chatEventInviteLinkEdited: told("eventLogEditedLink"),
  chatEventInviteLinkRevoked: told("eventLogRevokedLink"),
  chatEventInviteLinkDeleted: told("eventLogDeletedLink"),

  chatEventVideoChatCreated: told("eventLogStartedVideoChat"),
  chatEventVideoChatEnded: told("eventLogEndedVideoChat"),
  chatEventVideoChatMuteNewParticipantsToggled: ({ mute_new_participants }) =>
    toggled("eventLogSettingMuteNew", mute_new_participants),
  // The actor is the one who muted; the participant, which can be a user or a chat, is the one it
  // was done to.
  chatEventVideoChatParticipantIsMutedToggled: ({ participant_id, is_muted }) => ({
    key: is_muted ? "eventLogMutedParticipant" : "eventLogUnmutedParticipant",
    to: senderId(participant_id),
  }),
  chatEventVideoChatParticipantVolumeLevelChanged: ({ participant_id }) => ({
    key: "eventLogChangedVolume",
    to: senderId(participant_id),
  }),

  chatEventIsForumToggled: ({ is_forum }) => toggled("eventLogSettingTopics", is_forum),
  chatEventForumTopicCreated: ({ topic_info }) => onTopic("eventLogCreatedTopic", topic_info),
  chatEventForumTopicEdited: ({ new_topic_info }) => onTopic("eventLogEditedTopic", new_topic_info),
  chatEventForumTopicToggleIsClosed: ({ topic_info }) =>
    onTopic(topic_info.is_closed ? "eventLogClosedTopic" : "eventLogReopenedTopic", topic_info),
  chatEventForumTopicToggleIsHidden: ({ topic_info }) =>
    onTopic(topic_info.is_hidden ? "eventLogHidTopic" : "eventLogShowedTopic", topic_info),
  chatEventForumTopicDeleted: ({ topic_info }) => onTopic("eventLogDeletedTopic", topic_info),
  // Unpinning leaves no new topic, so the name is taken from the old one, or left empty when that
  // is absent too.
  chatEventForumTopicPinned: ({ old_topic_info, new_topic_info }) =>
    new_topic_info
      ? onTopic("eventLogPinnedTopic", new_topic_info)
      : onTopic("eventLogUnpinnedTopic", old_topic_info ?? { name: "" }),
};

/**
 * Judges by both statuses: from member to administrator gives "eventLogMadeAdmin", while from
 * administrator to administrator, as when rights change, gives "eventLogChangedAdmin".
 */
function promotionKey(old: ChatMemberStatus, next: ChatMemberStatus): TextKey {
  // Has to come first, as the checks below have no answer that speaks of an owner.
  if (next["@type"] === "chatMemberStatusCreator") return "eventLogMadeOwner";
  if (!isAdmin(next)) return "eventLogRemovedAdmin";
  return isAdmin(old) ? "eventLogChangedAdmin" : "eventLogMadeAdmin";
}

function restrictionKey(old: ChatMemberStatus, next: ChatMemberStatus): TextKey {
  // The new status goes before the old one. From banned to restricted therefore reads as unbanned,
  // and "eventLogRestricted" is left for changes with no ban on either side.
  if (next["@type"] === "chatMemberStatusBanned") return "eventLogBanned";
  return old["@type"] === "chatMemberStatusBanned" ? "eventLogUnbanned" : "eventLogRestricted";
}

/** Says in one sentence who did what. */
export function eventSentence(
  { member_id, action }: Pick<chatEvent, "member_id" | "action">,
  people: Pick<People, "nameOf">,
): readonly SentencePart[] {
  const actor = senderId(member_id);
  // The cast is needed because TypeScript can't tie the looked-up teller to this very action. It
  // also admits undefined, since a running TDLib could send a type that the table lacks.
  const tell = tellers[action["@type"]] as ((action: ChatEventAction, actor: number) => Told) | undefined;
  // The defaults make the actor the subject and leave the object empty; an action without a teller
  // gets the "eventLogUnknown" sentence.
  const { key, subject = actor, to, what = "" } = tell?.(action, actor) ?? { key: "eventLogUnknown" };
  // Both values pass through here, so topic titles and setting names are marked like people's
  // names.
  const nameOf = (name: string) => named(TDParse.plainName(name));
  // Compared with undefined rather than tested for truth, so any id a teller gives is looked up as
  // one. Texts without a second value simply don't use value2.
  const sentence = AppStrings.t(key, {
    value1: nameOf(people.nameOf(subject)),
    value2: nameOf(to === undefined ? what : people.nameOf(to)),
  });
  return sentenceParts(sentence);
}
