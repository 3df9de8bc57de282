/*
 * Builds the question asked before a group or channel is left, trying the most specific text
 * first. ownerText gives a message only to the creator, and only when the next owner is known; in
 * all other cases memberText words it by whether the group has a username.
 */
import { withTimeout } from "../../base/timing.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { groupText } from "../../l10n/groupText.ts";
import type { People } from "../../people/People.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { Question } from "./Question.ts";

/** Nobody waits longer for a question. */
const patienceMs = 2_000;

type Chat = Pick<ChatSummary, "chatId" | "title" | "kind">;
type Asked = Pick<TdAccount, "ask">;

/** Asked before the user leaves a group or channel. An owner is told whose it will be. */
export async function leavingQuestion(chat: Chat, td: Asked, people: People): Promise<Question> {
  const action = groupText("chatInfoLeaveGroup", chat.kind === "channel");
  const message = (await ownerText(chat, td, people)) ?? memberText(chat, people);
  return { title: action, message, confirmText: action };
}

function memberText({ chatId, title }: Chat, people: People): string {
  const group = people.group(chatId);
  // Only a supergroup is asked for a username, so a basicGroup, or a group that people doesn't
  // know, gets the private text.
  const username = group?.["@type"] === "supergroup" ? TDParse.primaryUsername(group) : undefined;
  return username
    ? AppStrings.t("chatLeavePublicText", { value1: title, value2: username })
    : AppStrings.t("chatLeavePrivateText", { value1: title });
}

async function ownerText({ chatId, title }: Chat, td: Asked, people: People) {
  const group = people.group(chatId);
  if (group?.status["@type"] !== "chatMemberStatusCreator") return undefined;
  const asked = td.ask({ "@type": "getChatOwnerAfterLeaving", chat_id: chatId });
  // An error becomes undefined just like a missing answer, so the question still appears, with the
  // member's text.
  const heir = await withTimeout(asked, patienceMs).catch(() => undefined);
  if (!heir) return undefined;
  const key = group["@type"] === "basicGroup" ? "chatLeaveOwnedNowText" : "chatLeaveOwnedText";
  return AppStrings.t(key, { value1: title, value2: people.nameOf(heir.id) });
}
