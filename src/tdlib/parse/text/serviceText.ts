import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { TdJson } from "../../TdJson.ts";
import type { TdObject } from "../../TdObject.ts";
import { readText, readType } from "../readText.ts";
import { formatDuration } from "./formatDuration.ts";

type Sentence = (content: TdObject) => string;

const systemMessage: Sentence = () => telegramText("tdMessageSystemMessage");
const groupCreated: Sentence = () => telegramText("tdMessageGroupCreated");

/** Every service content, with the sentence that tells of it. */
const sentences: Readonly<Record<string, Sentence>> = {
  messageBasicGroupChatCreate: groupCreated,
  messageSupergroupChatCreate: groupCreated,
  messageChatChangeTitle: (content) =>
    telegramText("tdMessageGroupNameChanged", { value1: readText(content, "title") ?? "" }),
  messageChatChangePhoto: () => telegramText("tdMessageGroupPhotoUpdated"),
  messageChatDeletePhoto: () => telegramText("tdMessageGroupPhotoDeleted"),
  messageChatAddMembers: () => telegramText("tdMessageNewMemberJoinedGroup"),
  messageChatJoinByLink: () => telegramText("tdMessageJoinedGroupByLink"),
  messageChatJoinByRequest: () => AppStrings.t("groupManagementLogJoinedGroup"),
  messageChatDeleteMember: () => telegramText("tdMessageMemberLeftGroup"),
  messageChatUpgradeTo: systemMessage,
  messageChatUpgradeFrom: systemMessage,
  messagePinMessage: () => telegramText("tdMessageMessagePinned"),
  messagePaidMessagePriceChanged: priceChanged,
  messageDirectMessagePriceChanged: priceChanged,
  messageContactRegistered: () => telegramText("tdMessageUserJoinedTelegram"),
  messageChatSetTheme: systemMessage,
  messageCustomServiceAction: systemMessage,
  messageChatSetMessageAutoDeleteTime: autoDeleteChanged,
  messageVideoChatStarted: () => telegramText("tdMessageGroupVideoChatStarted"),
  messageVideoChatEnded: () => telegramText("tdMessageGroupVideoChatEnded"),
  messageForumTopicCreated: () => AppStrings.t("groupManagementLogCreatedTopic"),
  messageChatBoost: () => telegramText("tdMessageBoostedGroup"),
  messageScreenshotTaken: () => AppStrings.t("secretChatScreenshot"),
  messageExpiredPhoto: systemMessage,
  messageExpiredVideo: systemMessage,
  messageExpiredVideoNote: systemMessage,
  messageExpiredVoiceNote: systemMessage,
};

export function isServiceContent(type: string | undefined): boolean {
  return type !== undefined && Object.hasOwn(sentences, type);
}

export function serviceText(content: TdObject | undefined): string {
  const type = readType(content);
  const sentence = type !== undefined && Object.hasOwn(sentences, type) ? sentences[type]! : systemMessage;
  return sentence(content ?? {});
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
