/*
 * Finds the words for a message content in two ways: ownText gives what the content itself says,
 * and placeholderText gives a label for its kind. Service contents are handed to serviceText, and
 * kinds found nowhere here are searched for nested text. The table of labels has a second use: its
 * keys decide which kinds count as known, for both functions.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import { readName, readText, readType } from "../readText.ts";
import { richMessageText } from "../rich/richMessageText.ts";
import { nestedFormattedText } from "./nestedFormattedText.ts";
import { isServiceContent, type ServiceType, serviceText } from "./serviceText.ts";
import { shortFileName } from "./shortFileName.ts";

/** What the content itself says; absent when only a name for its kind can be shown. */
export function ownText(content: td.MessageContent, isChannel = false): string | undefined {
  // Service contents leave here, so the switch below deals only with the rest.
  if (isServiceContent(readType(content))) return serviceText(content, isChannel);
  switch (content["@type"]) {
    case "messageText":
      // An empty text stays an empty string and still counts as the content's own words, unlike
      // the empty captions below.
      return readText(TdJson.obj(content, "text"), "text") ?? "";
    case "messageRichMessage":
      return richMessageText(TdJson.obj(content, "message"))?.text;
    case "messagePhoto":
    case "messageVideo":
    case "messageAudio":
    case "messageDocument":
    case "messageAnimation":
    case "messageVoiceNote":
      // An empty caption becomes undefined, which tells the caller that only a label is left.
      return readText(TdJson.obj(content, "caption"), "text") || undefined;
    case "messageAnimatedEmoji":
      return readText(content, "emoji");
    case "messageDice":
      return readText(content, "emoji");
    case "messageChecklist":
      return readText(TdJson.obj(TdJson.obj(content, "list"), "title"), "text") || undefined;
    default:
      // A known kind that reaches this point has no words to give. An unknown one is searched, and
      // an empty find also becomes undefined.
      return isNamed(content["@type"]) ? undefined : nestedFormattedText(content) || undefined;
  }
}

/**
 * Several kinds share each of these labels.
 */
const gift = "tdMessageGift";
const giveaway = "tdMessageGiveaway";
const submission = "tdMessageSubmission";

/** A content that TDLib gains has to come here or among the service sentences. */
type NamedType = Exclude<td.MessageContent["@type"], ServiceType | "messageText" | "messageRichMessage">;

/**
 * The record type makes the compiler ask for a label for each named type. An entry also changes
 * ownText: a kind listed here is no longer searched for nested words.
 */
const placeholderKeys: Readonly<Record<NamedType, TextKey>> = {
  messagePhoto: "composerImagePreview",
  messageVideo: "chatVideoPlaceholder",
  messageVideoNote: "tdMessageVideoMessage",
  messageVoiceNote: "composerVoicePreview",
  messageAudio: "tdMessageMusic",
  messageDocument: "channelsFileAttachment",
  messageSticker: "tdMessageStickerPreview",
  messageAnimation: "composerAnimatedEmojiPreview",
  messageAnimatedEmoji: "composerAnimatedEmojiPreview",
  messageLocation: "composerLocationPreview",
  messageLiveLocation: "composerLocationPreview",
  messageVenue: "composerLocationPreview",
  messageContact: "tdMessageContactCard",
  messagePoll: "tdMessagePoll",
  messageChecklist: "tdMessageChecklist",
  messageCall: "tdMessageVoiceCall",
  messageGroupCall: "tdMessageVoiceCall",
  messageDice: "tdMessageDice",
  messageStakeDice: "tdMessageDice",
  messageGame: "tdMessageGame",
  messageInvoice: "tdMessageProduct",
  messageStory: "tdMessageForwardedStory",
  messageGiveaway: giveaway,
  messageGiveawayCreated: giveaway,
  messageGiveawayPrizeStars: giveaway,
  messageGiveawayWinners: giveaway,
  messageGiveawayCompleted: giveaway,
  messagePaidMedia: "tdMessagePaidContent",
  messageGift: gift,
  messagePremiumGiftCode: gift,
  messageGiftedPremium: gift,
  messageGiftedStars: gift,
  messageGiftedTon: gift,
  messageUpgradedGift: gift,
  messageRefundedUpgradedGift: gift,
  messageSuggestedPostApproved: submission,
  messageSuggestedPostApprovalFailed: submission,
  messageSuggestedPostDeclined: submission,
  messageSuggestedPostPaid: submission,
  messageSuggestedPostRefunded: submission,
  messageUnsupported: "tdMessageUnsupportedCurrentVersion",
};

/**
 * The type comes from data and may be one that the typings lack. Only the table's own keys count,
 * so an inherited name such as "toString" isn't taken for a kind.
 */
function isNamed(type: string | undefined): type is NamedType {
  return type !== undefined && Object.hasOwn(placeholderKeys, type);
}

/** Fits where messages have one line. */
const previewWidth = 24;

/** A bracketed name for the kind of content, such as "[Image]". */
export function placeholderText(content: td.MessageContent | undefined): string {
  // The cases return early when they have a detail to show, such as a file name or an emoji.
  // Without it they leave the switch for the plain label, as does an undefined content.
  switch (content?.["@type"]) {
    case "messageDocument": {
      const name = readName(TdJson.obj(content, "document"), "file_name");
      // The name is shortened to the preview width before it goes into the label.
      if (name) return telegramText("tdMessageFileWithName", { value1: shortFileName(name, previewWidth) });
      break;
    }
    case "messageSticker": {
      const emoji = readText(TdJson.obj(content, "sticker"), "emoji");
      if (emoji) return telegramText("tdMessageStickerWithEmoji", { value1: emoji });
      break;
    }
    case "messageCall":
    case "messageGroupCall":
      // A call without video falls out of the switch and gets the voice call label from the table.
      if (TdJson.boolean(content, "is_video")) return telegramText("tdMessageVideoCall");
  }
  const type = readType(content);
  // A type outside the table, or none at all, gets the general label that the tests know as
  // "[Message]".
  return telegramText(isNamed(type) ? placeholderKeys[type] : "chatSearchMessageResultLabel");
}
