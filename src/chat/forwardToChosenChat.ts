import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { Navigator } from "../navigation/Navigator.ts";
import { agreesToStars } from "./agreesToStars.ts";
import {
  canBeForwarded,
  forwardMessagesWithOptions,
  isForwardProtectedError,
} from "./model/actions/forwardMessages.ts";
import type { OutboxOwner } from "./model/sending/ChatOutbox.ts";

/** Sends messages that are seen outside their conversation to a chat that the user chooses. */
export async function forwardToChosenChat(
  account: OutboxOwner,
  navigator: Navigator,
  { chatId, messageIds }: { readonly chatId: number; readonly messageIds: readonly number[] },
): Promise<void> {
  if (!(await canBeForwarded(account.td, chatId, messageIds))) return showToast("chatForwardProtected");
  const result = await navigator.push("chatPicker", {
    titleKey: "chatForwardToTitle",
    showForwardOptions: true,
  });
  if (!result) return;
  const { chat, options } = result;
  try {
    const delivery = await forwardMessagesWithOptions(
      account,
      chatId,
      messageIds,
      options,
      chat.chatId,
      agreesToStars,
    );
    if (!delivery) return;
    showToast(AppStrings.t("chatForwardedToName", { value1: chat.title }), account.td);
    await delivery.arrived;
  } catch (error) {
    if (isForwardProtectedError(error)) showToast("chatForwardProtected");
    else showFailure(error, "chatForwardFailed");
  }
}
