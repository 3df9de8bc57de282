import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import type { Navigator } from "../navigation/Navigator.ts";
import { nameWithMark } from "../people/nameWithMark.ts";
import { agreesToStars } from "./agreesToStars.ts";
import { chooseTopic } from "./chooseTopic.tsx";
import {
  canBeForwarded,
  forwardMessagesWithOptions,
  isForwardProtectedError,
} from "./model/actions/forwardMessages.ts";
import type { OutboxOwner } from "./model/outbox/ChatOutbox.ts";

interface Forwarded {
  readonly chatId: number;
  readonly messageIds: readonly number[];
  /** The user chose each of them. */
  readonly isSelection?: boolean;
}

/**
 * Forwards messages to a chat that the user chooses, and says what becomes of them, wherever the user is by then. True
 * when they are on their way.
 */
export async function forwardToChosenChat(
  account: OutboxOwner,
  navigator: Navigator,
  { chatId, messageIds, isSelection }: Forwarded,
): Promise<boolean> {
  const say = (key: TextKey, value1: string | number) => showToast(AppStrings.t(key, { value1 }), account.td);
  const sayFailure = (error: unknown) => {
    if (isForwardProtectedError(error)) showToast("chatForwardProtected");
    else showFailure(error, "chatForwardFailed");
  };
  const isStillHere = navigator.markPlace();
  const isAllowed = await canBeForwarded(account.td, chatId, messageIds);
  if (!isStillHere()) return false;
  if (!isAllowed) {
    showToast("chatForwardProtected");
    return false;
  }
  const result = await navigator.push("chatPicker", {
    titleKey: "chatForwardToTitle",
    chooseTopic,
    showForwardOptions: true,
  });
  if (!result) return false;
  const { chat, topicId, options } = result;
  try {
    const delivery = await forwardMessagesWithOptions(
      account,
      chatId,
      messageIds,
      { ...options, topicId },
      chat.chatId,
      agreesToStars,
    );
    if (!delivery) return false;
    const { count, arrived } = delivery;
    if (isSelection || count < messageIds.length) say("chatMessagesForwardedCount", count);
    else say("chatForwardedToName", nameWithMark(chat.chatId, chat.title));
    // Others were deleted meanwhile.
    arrived.then((left) => left < count && say("chatMessagesForwardedCount", left), sayFailure);
    return true;
  } catch (error) {
    sayFailure(error);
    return false;
  }
}
