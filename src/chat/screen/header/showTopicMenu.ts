/*
 * Builds the menu of an open topic and runs the action that was chosen. Each entry's value is a
 * function, so the menu itself knows nothing of topics, and nothing runs until it has handed one
 * back. Failures of muting and pinning are shown to the user instead of being lost in a promise
 * that nobody awaits.
 */
import { showPopupMenu } from "../../../components/overlay/popup/showPopupMenu.tsx";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import type { Account } from "../../../models/Account.ts";
import type { Navigator } from "../../../navigation/Navigator.ts";
import { managesTopics } from "../../../people/managesTopics.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { showSummaryEntryMenu } from "./showSummaryEntryMenu.ts";

/** What belongs to the open topic alone, and the way to what belongs to the whole forum. */
export async function showTopicMenu(
  anchor: Element,
  model: ChatViewModel,
  account: Account,
  navigator: Navigator,
  openInfo: () => void,
): Promise<void> {
  // Taken once, when the menu opens, so that labels and actions agree. A topic that was muted then
  // is offered "unmute", and the entry does nothing if the model says otherwise by the time it is
  // chosen.
  const { chatId, topicId, topic, isMuted } = model;
  if (topicId === undefined) return;
  // Search and pinned messages get the topic's id along with the chat's, which keeps them to this
  // topic. The summary further down gets the chat alone.
  const conversation = { chatId, topicId, title: model.headerTitle };
  const list = account.topics.of(chatId);
  const isPinned = topic?.isPinned ?? false;
  const fail = (error: unknown) => showFailure(error, "chatDeleteActionsFailed");
  const chosen = await showPopupMenu<() => void>(anchor, [
    {
      label: "topicChatSearch",
      icon: "search",
      value: () => void navigator.push("chatSearch", conversation),
    },
    {
      label: isMuted ? "chatUnmute" : "chatMute",
      icon: isMuted ? "bell" : "bellOff",
      // It may have come true by itself meanwhile.
      value: () => void (model.isMuted === isMuted && model.toggleMute().catch(fail)),
    },
    ...(managesTopics(account.people.group(chatId)?.status)
      ? [
          {
            label: isPinned ? "chatListUnpin" : "chatInfoPin",
            icon: isPinned ? ("unpin" as const) : ("pin" as const),
            value: () => void list.setPinned(topicId, !isPinned).catch(fail),
          },
        ]
      : []),
    {
      label: "chatInfoPinnedHighlights",
      icon: "pinSolid",
      value: () => void navigator.push("pinnedMessages", conversation),
    },
    {
      label: "summarySheetTitle",
      icon: "sparkle",
      value: () => void showSummaryEntryMenu(chatId, model.title, account.people),
    },
    { label: "chatInfoTitle", icon: "info", value: openInfo },
  ]);
  // Nothing runs if the menu gave back no entry.
  chosen?.();
}
