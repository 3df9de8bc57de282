/*
 * Turns the content of a service message, such as a changed title or a finished payment, into one
 * sentence. A table maps content types to functions that make their sentence, and a smaller table
 * with the wordings for channels is asked first when the chat is one. Many entries are built by
 * helpers that keep a text key and look it up when the sentence is asked for; others read a value
 * from the content and put it into the text. The keys of the main table also decide what counts as
 * a service content, so an entry added there changes both answers.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { formatNumber } from "../../../l10n/formats.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { handle, type TdHandlers } from "../../../tdlib/TdHandlers.ts";
import { type NameIn, TdJson } from "../../../tdlib/TdJson.ts";
import { cleanString, readName, readText } from "../readText.ts";
import { formatDuration } from "./formatDuration.ts";

/**
 * Receives the content even where the wording ignores it, so that fixed sentences and those that
 * read a field fit into the same table.
 */
type Sentence<T = unknown> = (content: T) => string;

/**
 * These are made once because several entries share them. The helpers they call stand further down
 * as function declarations, which are hoisted; as arrow functions in constants they would not be
 * initialized yet and would throw while the module loads.
 */
const systemMessage = telegramSentence("tdMessageSystemMessage");
const groupCreated = telegramSentence("tdMessageGroupCreated");
const expiredVideo = telegramSentence("tdMessageExpiredVideo");
const sharedWithBot = ownSentence("tdMessageSharedWithBot");
const checklistChanged = ownSentence("tdMessageChecklistChanged");
const paymentCompleted = ownSentence("tdMessagePaymentCompleted");
const paymentRefunded = ownSentence("tdMessagePaymentRefunded");

/** Every service content, with the sentence that tells of it. */
const sentences = {
  messageBasicGroupChatCreate: groupCreated,
  messageSupergroupChatCreate: groupCreated,
  // Without a readable title the place in the sentence stays empty, so the text never says
  // "undefined".
  messageChatChangeTitle: (content) =>
    telegramText("tdMessageGroupNameChanged", { value1: readName(content, "title") ?? "" }),
  messageChatChangePhoto: telegramSentence("tdMessageGroupPhotoUpdated"),
  messageChatDeletePhoto: telegramSentence("tdMessageGroupPhotoDeleted"),
  messageChatOwnerLeft: ownSentence("tdMessageOwnerLeft"),
  messageChatOwnerChanged: ownSentence("tdMessageOwnerChanged"),
  messageChatHasProtectedContentToggled: either(
    "new_has_protected_content",
    "tdMessageContentProtected",
    "tdMessageContentUnprotected",
  ),
  messageChatHasProtectedContentDisableRequested: ownSentence("tdMessageContentUnprotectRequested"),
  messageChatAddMembers: telegramSentence("tdMessageNewMemberJoinedGroup"),
  messageChatJoinByLink: telegramSentence("tdMessageJoinedGroupByLink"),
  messageChatJoinByRequest: ownSentence("groupManagementLogJoinedGroup"),
  messageChatDeleteMember: telegramSentence("tdMessageMemberLeftGroup"),
  messageChatUpgradeTo: ownSentence("tdMessageGroupUpgraded"),
  messageChatUpgradeFrom: ownSentence("tdMessageGroupUpgraded"),
  messagePinMessage: telegramSentence("tdMessageMessagePinned"),
  messageChatSetTheme: systemMessage,
  messageChatSetBackground: ownSentence("tdMessageWallpaperChanged"),
  messageChatSetMessageAutoDeleteTime: autoDeleteChanged,
  messageChatBoost: telegramSentence("tdMessageBoostedGroup"),
  messageContactRegistered: telegramSentence("tdMessageUserJoinedTelegram"),
  messageScreenshotTaken: ownSentence("secretChatScreenshot"),
  messageSuggestProfilePhoto: ownSentence("tdMessageSuggestedPhoto"),
  messageSuggestBirthdate: ownSentence("tdMessageSuggestedBirthday"),
  // A missing distance counts as 0. The number goes into the text as it is, without formatNumber.
  messageProximityAlertTriggered: (content) =>
    AppStrings.t("tdMessageProximityAlert", { value1: TdJson.integer(content, "distance") ?? 0 }),
  // The content brings its own words here. The general sentence steps in only when cleanString
  // gives null or undefined, since ?? lets an empty string through.
  messageCustomServiceAction: (content) => cleanString(readText(content, "text")) ?? systemMessage(content),

  messageExpiredPhoto: telegramSentence("tdMessageExpiredPhoto"),
  messageExpiredVideo: expiredVideo,
  messageExpiredVideoNote: expiredVideo,
  messageExpiredVoiceNote: ownSentence("tdMessageExpiredVoice"),

  messageVideoChatScheduled: ownSentence("tdMessageVideoChatScheduled"),
  messageVideoChatStarted: telegramSentence("tdMessageGroupVideoChatStarted"),
  messageVideoChatEnded: telegramSentence("tdMessageGroupVideoChatEnded"),
  messageInviteVideoChatParticipants: ownSentence("tdMessageVideoChatInvited"),

  messageForumTopicCreated: ownSentence("groupManagementLogCreatedTopic"),
  messageForumTopicEdited: ownSentence("groupManagementLogEditedTopic"),
  messageForumTopicIsClosedToggled: either("is_closed", "tdMessageTopicClosed", "tdMessageTopicReopened"),
  messageForumTopicIsHiddenToggled: either("is_hidden", "tdMessageTopicHidden", "tdMessageTopicShown"),

  // The words of the option lie one level deeper than a title does, which is why both poll entries
  // go through formattedText.
  messagePollOptionAdded: (content) =>
    AppStrings.t("tdMessagePollOptionAdded", { value1: formattedText(content) }),
  messagePollOptionDeleted: (content) =>
    AppStrings.t("tdMessagePollOptionRemoved", { value1: formattedText(content) }),
  messageChecklistTasksDone: checklistChanged,
  messageChecklistTasksAdded: checklistChanged,
  // The score is formatted as a number before it goes into the text; a missing one is shown as 0.
  messageGameScore: (content) =>
    AppStrings.t("tdMessageGameScore", { value1: formatNumber(TdJson.integer(content, "score") ?? 0) }),

  messagePaymentSuccessful: paymentCompleted,
  messagePaymentSuccessfulBot: paymentCompleted,
  messagePaymentRefunded: paymentRefunded,
  messagePaidMessagesRefunded: paymentRefunded,
  messagePaidMessagePriceChanged: priceChanged,
  messageDirectMessagePriceChanged: priceChanged,
  messageUpgradedGiftPurchaseOffer: ownSentence("tdMessageGiftOffer"),
  messageUpgradedGiftPurchaseOfferRejected: either(
    "was_expired",
    "tdMessageGiftOfferExpired",
    "tdMessageGiftOfferDeclined",
  ),

  messageManagedBotCreated: ownSentence("tdMessageBotCreated"),
  messageBotWriteAccessAllowed: ownSentence("tdMessageBotAccessAllowed"),
  messageUsersShared: sharedWithBot,
  messageChatShared: sharedWithBot,
  messageWebAppDataSent: sharedWithBot,
  messageWebAppDataReceived: sharedWithBot,
  messagePassportDataSent: sharedWithBot,
  messagePassportDataReceived: sharedWithBot,
} satisfies TdHandlers<td.MessageContent, string>;

/**
 * The exact keys survive because the table is checked with "satisfies". A type annotation, as
 * channelSentences has, would replace them with the keys of TdHandlers.
 */
export type ServiceType = keyof typeof sentences;

/** What is said otherwise in a channel. */
const channelSentences: TdHandlers<td.MessageContent, string> = {
  messageSupergroupChatCreate: telegramSentence("tdMessageChannelCreated"),
  // The title is read as for groups, but the sentence comes from AppStrings and not from the
  // language pack.
  messageChatChangeTitle: (content) =>
    AppStrings.t("tdMessageChannelNameChanged", { value1: readName(content, "title") ?? "" }),
  messageChatChangePhoto: telegramSentence("tdMessageChannelPhotoUpdated"),
  messageChatDeletePhoto: telegramSentence("tdMessageChannelPhotoDeleted"),
  messageVideoChatStarted: ownSentence("tdMessageChannelStreamStarted"),
  messageVideoChatEnded: ownSentence("tdMessageChannelStreamEnded"),
};

/**
 * Tells whether serviceText has a sentence of its own for the type in its main table. An undefined
 * type is none.
 */
export function isServiceContent(type: string | undefined): boolean {
  // Asks for own keys only: with "in", names that objects inherit, such as "toString", would pass
  // for service contents.
  return type !== undefined && Object.hasOwn(sentences, type);
}

/**
 * The first wording that is not null or undefined wins: the channel's, then the common one, then
 * the general sentence. For messageVideoChatStarted, a channel gets tdMessageChannelStreamStarted
 * and any other chat tdMessageGroupVideoChatStarted.
 */
export function serviceText(content: td.MessageContent, isChannel = false): string {
  // Most types read the same in a channel, such as messagePinMessage. They have no entry among the
  // channel's sentences and fall through to the main table.
  const ofChannel = isChannel ? handle(channelSentences, content) : undefined;
  return (
    ofChannel ??
    handle<td.MessageContent, string, []>(sentences, content) ??
    telegramText("tdMessageSystemMessage")
  );
}

/** In the words of the Telegram language pack, if it has some. */
function telegramSentence(key: TextKey): Sentence {
  // The lookup waits for the call. Done while the tables are built, it would fix the words at the
  // moment the module loads.
  return () => telegramText(key);
}

/**
 * The same for keys that are looked up in AppStrings, again only when the sentence is asked for.
 */
function ownSentence(key: TextKey): Sentence {
  return () => AppStrings.t(key);
}

/**
 * Chooses between two AppStrings keys by a boolean field of the content.
 */
function either<T extends td.MessageContent>(
  flag: NameIn<T>,
  whenTrue: TextKey,
  otherwise: TextKey,
): Sentence<T> {
  // Whatever is not true takes the second key, so the order of the arguments matters: is_closed
  // gives tdMessageTopicClosed when true and tdMessageTopicReopened otherwise.
  return (content) => AppStrings.t(TdJson.boolean(content, flag) ? whenTrue : otherwise);
}

/**
 * The field "text" holds an object whose own "text" is the string, hence the two steps. Without a
 * string the result is empty, which leaves a gap in the sentence but does not fail.
 */
function formattedText(content: td.messagePollOptionAdded | td.messagePollOptionDeleted): string {
  return readText(TdJson.obj(content, "text"), "text") ?? "";
}

/**
 * Serves both price contents, since they carry the count in a field of the same name.
 */
function priceChanged(
  content: td.messagePaidMessagePriceChanged | td.messageDirectMessagePriceChanged,
): string {
  // A missing count becomes 0 and so reads like a price of 0: paid messages are disabled. From 1
  // on, the sentence names the number.
  const stars = TdJson.integer(content, "paid_message_star_count") ?? 0;
  return stars >= 1
    ? telegramText("tdMessagePaidMessagePriceChanged", { value1: stars })
    : telegramText("tdMessagePaidMessagesDisabled");
}

/**
 * Tells of a new timer, or that there is none any more.
 */
function autoDeleteChanged(content: td.messageChatSetMessageAutoDeleteTime): string {
  // Anything below 1, a missing value included, counts as switched off. Otherwise formatDuration
  // turns the seconds into words first, so 86400 does not appear as a bare number.
  const seconds = TdJson.integer(content, "message_auto_delete_time") ?? 0;
  return seconds >= 1
    ? telegramText("tdMessageAutoDeleteTimerChanged", { value1: formatDuration(seconds) })
    : telegramText("tdMessageAutoDeleteTimerDisabled");
}
