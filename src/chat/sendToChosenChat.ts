import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { Navigator } from "../navigation/Navigator.ts";
import { nameWithMark } from "../people/nameWithMark.ts";
import { agreesToStars } from "./agreesToStars.ts";
import { chooseTopic } from "./chooseTopic.tsx";
import { messagePrice } from "./model/actions/messagePrice.ts";
import type { OutboxOwner } from "./model/outbox/ChatOutbox.ts";
import { deliver } from "./model/outbox/deliver.ts";
import type { MessageContentInput } from "./model/sending/contents.ts";

/** Sends something that was made outside the chats to one that the user chooses. */
export async function sendToChosenChat(
  account: OutboxOwner,
  navigator: Navigator,
  content: MessageContentInput,
): Promise<void> {
  const chosen = await navigator.push("chatPicker", { titleKey: "chatForwardToTitle", chooseTopic });
  if (!chosen) return;
  const { chat, topicId } = chosen;
  const { chatId, title } = chat;
  try {
    const price = await messagePrice(account.td, chatId);
    if (!(await agreesToStars(price))) return;
    const { arrived } = await deliver(account, chatId, [content], price, { topicId });
    showToast(AppStrings.t("chatForwardedToName", { value1: nameWithMark(chatId, title) }), account.td);
    await arrived;
  } catch (error) {
    showFailure(error, "chatForwardFailed");
  }
}
