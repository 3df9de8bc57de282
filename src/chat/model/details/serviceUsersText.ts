/*
 * Turns a service message about people joining, leaving, being removed or taking a screenshot into
 * one sentence. The content type decides whose ids are picked, then the caller's lookup gives
 * their names and those without one drop out. With no name left there is no sentence at all.
 */
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";

const joinTypes = new Set(["messageChatAddMembers", "messageChatJoinByLink", "messageChatJoinByRequest"]);
const mostNames = 5;

/** The users whose names the sentence of a service message needs. */
function serviceUsersToName(message: ChatMessage): readonly number[] {
  if (!message.isService) return [];
  const { contentType, serviceUserIds, senderId } = message;
  if (joinTypes.has(contentType ?? "")) return serviceUserIds.slice(0, mostNames);
  if (contentType === "messageScreenshotTaken" && senderId !== undefined) return [senderId];
  return contentType === "messageChatDeleteMember" ? serviceUserIds.slice(0, 1) : [];
}

/** The sentence with names; undefined when nobody's name is known. */
export function serviceUsersText(
  message: ChatMessage,
  nameOf: (id: number) => string | undefined,
): string | undefined {
  const names = serviceUsersToName(message)
    .map(nameOf)
    .filter((name) => name !== undefined);
  if (names.length === 0) return undefined;
  if (message.contentType === "messageScreenshotTaken")
    return AppStrings.t("chatUserTookScreenshot", { value1: names[0]! });
  if (message.contentType === "messageChatDeleteMember") {
    // A remover whose name isn't known also ends in the sentence for leaving, which needs only the
    // one name.
    const remover = ChatMessage.isRemoval(message) && nameOf(message.senderId!);
    return remover
      ? AppStrings.t("chatUserRemovedFromGroup", { value1: remover, value2: names[0]! })
      : AppStrings.t("chatUserLeftGroup", { value1: names[0]! });
  }
  // Counts all who joined, not just the five looked up, so users without a name are among the
  // others too.
  const all = message.serviceUserIds.length;
  return AppStrings.t("chatUsersJoinedGroup", {
    value1: names.join(AppStrings.t("listSeparator")),
    value2: names.length < all ? AppStrings.t("chatAndOthersCount", { value1: all - names.length }) : "",
  });
}
