import { TdError } from "../tdlib/TdError.ts";
import { AppStrings } from "./AppStrings.ts";
import { machineReason } from "./machineReason.ts";
import { technicalReason } from "./technicalReason.ts";
import type { TextKey } from "./texts/defineTexts.ts";

/**
 * Why something failed, in the user's words where Telegram only has a code; may be empty. Who asked too often is told how
 * long to wait from now on, and nothing once that is over: views that stay use `useRunningWait`.
 */
export function refusalText(error: unknown): string {
  const technical = technicalReason(error);
  if (technical !== undefined) return technical;
  const reason = (error instanceof Error ? error.message : String(error)).trim();
  const known = sentences.find(([pattern]) => pattern.test(reason))?.[1] ?? machineReason(reason);
  if (known) return AppStrings.t(known);
  const isCode = /^[A-Z][A-Z0-9_]{2,}$/.test(reason);
  const { retryAfter, waitLeft } = error instanceof TdError ? error : new TdError(0, reason);
  if (retryAfter > 0) return waitText(waitLeft);
  return isCode ? AppStrings.t("refusedByTelegram") : reason;
}

const lackOfRights =
  /^(Not enough rights|Need (administrator|owner|creator) rights|(Can't access|Have no access to) the (chosen )?chat\b)|^(Member list is inaccessible|CHAT_ADMIN_REQUIRED|CHANNEL_PRIVATE|RIGHT_FORBIDDEN)$/i;

/** Telegram refused because of what the user may not do. */
export function isLackOfRights(error: unknown): boolean {
  return error instanceof Error && lackOfRights.test(error.message);
}

/** Not Telegram's: a message was to be sent while the program was closed. */
export const missedTime = "SEND_TIME_MISSED";

/** A message isn't there, and may have been deleted elsewhere before the program could hear that it had arrived. */
export const maybeDeleted = "MAYBE_DELETED_ELSEWHERE";

/** Not Telegram's either: a message got another text elsewhere, after the user had changed it here. */
export const editedElsewhere = "MESSAGE_EDITED_ELSEWHERE";

const endedInvitation = /^INVITE_(HASH|SLUG)_(EMPTY|EXPIRED|INVALID)$/;

/** The link led into a chat or a folder once, or never did. */
export function isEndedInvitation(error: unknown): boolean {
  return error instanceof Error && endedInvitation.test(error.message);
}

/** Instead of letting the user in. */
export const declinedJoining = "JOIN_DECLINED";

/** What no other attempt changes: the other side doesn't take messages, or isn't there. */
const lasting: readonly (readonly [RegExp, TextKey])[] = [
  [/^PRIVACY_PREMIUM_REQUIRED$/, "refusedPremiumOnly"],
  [/^USER_IS_BLOCKED$/, "refusedByPerson"],
  [/^(INPUT_)?USER_DEACTIVATED|^User is (deactivated|deleted)$/, "refusedToDeleted"],
  [/^User restricted receiving of |^VOICE_MESSAGES_FORBIDDEN$/, "chatCannotSendThis"],
];

/** Trying again can't help. */
export function isLastingRefusal(reason: string): boolean {
  return lasting.some(([pattern]) => pattern.test(reason.trim()));
}

/** Telegram's codes and TDLib's sentences; the first that fits counts. */
const sentences: readonly (readonly [RegExp, TextKey])[] = [
  ...lasting,
  [new RegExp(`^${missedTime}$`), "failedMissedTime"],
  [new RegExp(`^${maybeDeleted}$`), "failedMaybeDeleted"],
  [new RegExp(`^${editedElsewhere}$`), "failedEditedElsewhere"],
  [new RegExp(`^${declinedJoining}$`), "refusedJoining"],
  [endedInvitation, "refusedInvitation"],

  // The account
  [/^(PEER_FLOOD|USER_RESTRICTED|USER_BANNED_IN_CHANNEL|FROZEN_\w+)$/, "refusedToLimitedAccount"],
  [/^FRESH_RESET_AUTHORISATION_FORBIDDEN$|^SESSION_TOO_FRESH/, "refusedToNewSession"],
  [/^AUTH_TOKEN_(ALREADY_ACCEPTED|EXPIRED|INVALID)/, "refusedOldCode"],
  [/^PREMIUM_ACCOUNT_REQUIRED$|available only to Telegram Premium users$/, "premiumFeatureServerDenied"],
  [/^BALANCE_TOO_LOW$|^Have not enough (Telegram Stars|funds)/, "refusedWithoutStars"],
  [/^ALLOW_PAYMENT_REQUIRED/, "refusedNewPrice"],
  [/_FLOOD$|_QUOTA_EXCEEDED$|^Too Many Requests$/, "authTooManyAttemptsLater"],

  // Files
  [/^Can't find real file path$|^Need full local /, "failedFileGone"],
  [/^File must be non-empty$|^Can't upload empty file$/, "failedFileEmpty"],
  [/^FILE_PARTS_INVALID$|^File\b.*\bis too big\b/, "failedFileTooLarge"],
  [
    /^(PHOTO|IMAGE)_(CROP|EXT|INVALID|PROCESS|SAVE)(_|$)|^Photo has unsupported |^\w+ of the photo /,
    "refusedPicture",
  ],

  // People
  [/^YOU_BLOCKED_USER$/, "refusedToBlocked"],
  [/^USER_PRIVACY_RESTRICTED$/, "refusedByPrivacy"],
  [/^USER_NOT_MUTUAL_CONTACT$/, "refusedToAddAgain"],
  [/^USER_CHANNELS_TOO_MUCH$/, "refusedToBusyPerson"],
  [/^USERS_TOO_MUCH$/, "refusedByFullGroup"],
  [/^USER_ADMIN_INVALID$|^Can't remove chat owner$/, "refusedForAdministrator"],
  [/^BOT_GROUPS_BLOCKED$|^(The b|B)ot can't (join groups|be added to the chat)$/, "refusedToBot"],
  [/^The bot is not responding$|^BOT_RESPONSE_TIMEOUT$/, "refusedByBot"],

  // Messages
  [/^TOPIC_CLOSED$/, "chatTopicClosed"],
  [/^TOPIC_DELETED$|^Topic (not found|was deleted)$/, "refusedDeletedTopic"],
  [/^CHAT_GUEST_SEND_FORBIDDEN$/, "chatJoinToWrite"],
  [
    /^CHAT_(RESTRICTED|(WRITE|SEND_PLAIN)_FORBIDDEN)$|^Have no (write access|rights to send)|^Not enough rights to send (text )?messages /,
    "chatCannotSendMessages",
  ],
  [/^CHAT_SEND_.*_FORBIDDEN$|^Not enough rights to send /, "chatCannotSendThis"],
  [/^Message not found$|^(The m|M)essage was deleted$|^(MESSAGE|MSG)_ID_INVALID$/, "refusedDeletedMessage"],
  [
    /^CHAT_FORWARDS_RESTRICTED$|^(The m|M)essage (can't be (copied|forwarded)$|has protected )/,
    "chatForwardProtected",
  ],
  [/^(MESSAGE|MEDIA_CAPTION|ENTITIES)_TOO_LONG$|^Message (caption )?is too long$/i, "chatMessageTooLong"],
  [/^MESSAGE_EDIT_TIME_EXPIRED$/, "refusedLateEdit"],
  [/^REACTIONS_TOO_MANY$/, "refusedMoreReactions"],
  [/^REACTION_INVALID$|^The reaction isn't available/, "refusedThisReaction"],
  [/^MESSAGE_POLL_CLOSED$|^Can't answer closed poll$|^Poll has already been closed$/, "refusedClosedPoll"],

  // Chats
  [lackOfRights, "refusedWithoutRights"],
  // Only administrators bring back whom they have removed.
  [/^USER_KICKED$|^Can't return to kicked from chat$/, "refusedWithoutRights"],
  [/^Message can't be (deleted|edited|pinned)\b|^Can't update pinned message/, "refusedWithoutRights"],
  [/^CHANNELS_TOO_MUCH$/, "createGroupTooMany"],
  [/^CHANNELS_ADMIN_PUBLIC_TOO_MUCH$/, "createGroupTooManyPublic"],
  [/_TOO_MUCH$|^The maximum number of .* exceeded$/, "refusedBeyondLimit"],
  [/^USERNAME_(OCCUPIED|PURCHASE_AVAILABLE)$/, "createChannelUsernameUnavailable"],
  [/^USERNAME_INVALID$|^Username is invalid$/, "refusedUsername"],
  [/^(USERNAME_NOT_OCCUPIED|STICKERSET_INVALID)$|(^| )not found$/i, "refusedMissing"],
  [/^FILTER_INCLUDE_EMPTY$|^Folder must contain at least /, "refusedEmptyFolder"],

  [/^Internal Server Error\b/i, "refusedByTelegram"],
];

/** Says when to come back; empty when that is now. */
export function waitText(seconds: number, key: TextKey = "authTooManyAttempts"): string {
  return seconds > 0 ? AppStrings.t(key, { value1: waitingTime(seconds) }) : "";
}

function waitingTime(seconds: number): string {
  const [key, length] =
    seconds < 60
      ? (["tdMessageSecondsDuration", 1] as const)
      : seconds < 3600
        ? (["tdMessageMinutesDuration", 60] as const)
        : seconds < 48 * 3600
          ? (["tdMessageHoursDuration", 3600] as const)
          : (["tdMessageDaysDuration", 24 * 3600] as const);
  return AppStrings.t(key, { value1: Math.ceil(seconds / length) });
}
