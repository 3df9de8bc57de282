import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { readText, readType } from "../readText.ts";
import { formatDuration } from "./formatDuration.ts";

type Sentence = (content: TdObject) => string;

const systemMessage = telegramSentence("tdMessageSystemMessage");
const groupCreated = telegramSentence("tdMessageGroupCreated");
const sharedWithBot = ownSentence("tdMessageSharedWithBot");
const checklistChanged = ownSentence("tdMessageChecklistChanged");
const paymentCompleted = ownSentence("tdMessagePaymentCompleted");
const paymentRefunded = ownSentence("tdMessagePaymentRefunded");

/** Every service content, with the sentence that tells of it. */
const sentences: Readonly<Record<string, Sentence>> = {
  messageBasicGroupChatCreate: groupCreated,
  messageSupergroupChatCreate: groupCreated,
  messageChatChangeTitle: (content) =>
    telegramText("tdMessageGroupNameChanged", { value1: readText(content, "title") ?? "" }),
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
  messageChatUpgradeTo: systemMessage,
  messageChatUpgradeFrom: systemMessage,
  messagePinMessage: telegramSentence("tdMessageMessagePinned"),
  messageChatSetTheme: systemMessage,
  messageChatSetBackground: ownSentence("tdMessageWallpaperChanged"),
  messageChatSetMessageAutoDeleteTime: autoDeleteChanged,
  messageChatBoost: telegramSentence("tdMessageBoostedGroup"),
  messageContactRegistered: telegramSentence("tdMessageUserJoinedTelegram"),
  messageScreenshotTaken: ownSentence("secretChatScreenshot"),
  messageSuggestProfilePhoto: ownSentence("tdMessageSuggestedPhoto"),
  messageSuggestBirthdate: ownSentence("tdMessageSuggestedBirthday"),
  messageProximityAlertTriggered: (content) =>
    AppStrings.t("tdMessageProximityAlert", { value1: firstInteger(content, "distance") }),
  messageCustomServiceAction: systemMessage,

  messageExpiredPhoto: systemMessage,
  messageExpiredVideo: systemMessage,
  messageExpiredVideoNote: systemMessage,
  messageExpiredVoiceNote: systemMessage,

  messageVideoChatScheduled: ownSentence("tdMessageVideoChatScheduled"),
  messageVideoChatStarted: telegramSentence("tdMessageGroupVideoChatStarted"),
  messageVideoChatEnded: telegramSentence("tdMessageGroupVideoChatEnded"),
  messageInviteVideoChatParticipants: ownSentence("tdMessageVideoChatInvited"),

  messageForumTopicCreated: ownSentence("groupManagementLogCreatedTopic"),
  messageForumTopicEdited: ownSentence("groupManagementLogEditedTopic"),
  messageForumTopicIsClosedToggled: either("is_closed", "tdMessageTopicClosed", "tdMessageTopicReopened"),
  messageForumTopicIsHiddenToggled: either("is_hidden", "tdMessageTopicHidden", "tdMessageTopicShown"),

  messagePollOptionAdded: (content) =>
    AppStrings.t("tdMessagePollOptionAdded", { value1: formattedText(content) }),
  messagePollOptionDeleted: (content) =>
    AppStrings.t("tdMessagePollOptionRemoved", { value1: formattedText(content) }),
  messageChecklistTasksDone: checklistChanged,
  messageChecklistTasksAdded: checklistChanged,
  messageGameScore: (content) =>
    AppStrings.t("tdMessageGameScore", { value1: firstInteger(content, "score") }),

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
};

export function isServiceContent(type: string | undefined): boolean {
  return type !== undefined && Object.hasOwn(sentences, type);
}

export function serviceText(content: TdObject | undefined): string {
  const type = readType(content);
  const sentence = type !== undefined && Object.hasOwn(sentences, type) ? sentences[type]! : systemMessage;
  return sentence(content ?? {});
}

/** In the words of the Telegram language pack, if it has some. */
function telegramSentence(key: TextKey): Sentence {
  return () => telegramText(key);
}

function ownSentence(key: TextKey): Sentence {
  return () => AppStrings.t(key);
}

function either(flag: string, whenTrue: TextKey, otherwise: TextKey): Sentence {
  return (content) => AppStrings.t(TdJson.boolean(content, flag) ? whenTrue : otherwise);
}

function formattedText(content: TdObject): string {
  return readText(TdJson.obj(content, "text"), "text") ?? "";
}

function priceChanged(content: TdObject): string {
  const stars = firstInteger(content, "paid_message_star_count", "star_count", "price");
  return stars >= 1
    ? telegramText("tdMessagePaidMessagePriceChanged", { value1: stars })
    : telegramText("tdMessagePaidMessagesDisabled");
}

function autoDeleteChanged(content: TdObject): string {
  const timer = TdJson.obj(content, "message_auto_delete_time");
  const seconds =
    (timer && TdJson.integer(timer, "time")) ??
    firstInteger(content, "message_auto_delete_time", "time", "auto_delete_time");
  return seconds >= 1
    ? telegramText("tdMessageAutoDeleteTimerChanged", { value1: formatDuration(seconds) })
    : telegramText("tdMessageAutoDeleteTimerDisabled");
}

function firstInteger(content: TdObject, ...keys: string[]): number {
  for (const key of keys) {
    const value = TdJson.integer(content, key);
    if (value !== undefined) return value;
  }
  return 0;
}
