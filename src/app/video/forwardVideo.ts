import { agreesToStars } from "../../chat/agreesToStars.ts";
import {
  forwardMessagesWithOptions,
  isForwardProtectedError,
} from "../../chat/model/actions/forwardMessages.ts";
import { showFailure } from "../../chat/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { VideoSplitSession } from "../../media/video/VideoSplitSession.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** Sends a video's message to a chat that the user chooses. */
export async function forwardVideo(
  { chatId, messageId }: VideoSplitSession,
  account: TdAccount,
  navigator: Navigator,
): Promise<void> {
  const result = await navigator.push("chatPicker", {
    titleKey: "chatForwardToTitle",
    showForwardOptions: true,
  });
  if (!result) return;
  const { chat, options } = result;
  try {
    const ids = [messageId];
    if (await forwardMessagesWithOptions(account, chatId, ids, options, chat.chatId, agreesToStars))
      showToast(AppStrings.t("chatForwardedToName", { value1: chat.title }));
  } catch (error) {
    if (isForwardProtectedError(error)) showToast("chatForwardProtected");
    else showFailure("chatForwardFailed", error);
  }
}
