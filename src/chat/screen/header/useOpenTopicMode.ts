/*
 * Gives a function that remembers the choice of topics over a single conversation and then shows
 * them, through the caller's own way if there is one, else on a new page.
 */
import { useModels } from "../../../models/useModels.ts";
import { TopicGroupDisplayPreference } from "../../../navigation/TopicGroupDisplayPreference.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import { ChatSummary } from "../../../records/ChatSummary.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { useChatScreen } from "../ChatScreen.ts";

/** Shows the forum as topics from now on, at one of them if it is named. */
export function useOpenTopicMode(open: ((topicId?: number) => void) | undefined): (topicId?: number) => void {
  const { model } = useChatScreen();
  const navigator = useNavigator();
  const { platform } = useModels();
  return (topicId) => {
    TopicGroupDisplayPreference.set(platform.preferences, "channel");
    if (open) open(topicId);
    else void navigator.push("topicChat", { chat: summaryOf(model), topicId, isFromChat: true });
  };
}

/**
 * The page wants a record of the chat, which is put together from the model. It says viewAsTopics
 * in any case, to match the preference just set.
 */
function summaryOf({ chatId, title, unreadCount, isMuted, isChannel, photo }: ChatViewModel): ChatSummary {
  const kind = isChannel ? "channel" : "group";
  return ChatSummary.create({ chatId, title, unreadCount, isMuted, kind, photo, viewAsTopics: true });
}
