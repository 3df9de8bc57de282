import type { ChatMemberStatus } from "../../../../protocol/generated/td.ts";
import type { ForumTopic } from "../../../channels/topics/ForumTopic.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { isJoinedMemberStatus } from "../../../people/Group.ts";
import type { People } from "../../../people/People.ts";
import { writingRights } from "../../../people/writingRights.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** What the user may do here. `topic` is the one that the next message goes to. */
export function applyRights(
  state: ConversationState,
  people: People,
  topic: ForumTopic | undefined,
  status = people.group(state.chatId)?.status,
): void {
  state.nextTopicName = topic?.name;
  if (state.isTosRestricted) return;
  const { hurdle, permissions } = writingRights(people, state.chatId, { topic }, status);
  state.isMember = isJoinedMemberStatus(status);
  state.canJoin = !state.isMember && status?.["@type"] !== "chatMemberStatusBanned";
  state.canDeleteMessages = state.isMember && mayDelete(status);
  state.canSendMessages = hurdle === undefined;
  state.permissions = permissions;
  // Those of other topics can still be answered there.
  const isOfGeneral = hurdle === "chatTopicClosed" && state.topicId === undefined;
  state.composerNotice = hurdle ? AppStrings.t(isOfGeneral ? "chatGeneralTopicClosed" : hurdle) : "";
}

/** Whether somebody may delete what others wrote. */
function mayDelete(status: ChatMemberStatus | undefined): boolean {
  if (status?.["@type"] === "chatMemberStatusCreator") return true;
  return status?.["@type"] === "chatMemberStatusAdministrator" && status.rights.can_delete_messages;
}
