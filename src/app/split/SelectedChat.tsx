import { useSelector } from "../../base/useSelector.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import type { MainViewState } from "../main/MainViewState.ts";
import { messagesTab, tabs } from "../main/tabs.ts";
import { EmptyPane } from "./EmptyPane.tsx";
import { ForumSplitDetailPane } from "./ForumSplitDetailPane.tsx";

/** The chat that was chosen in the sidebar. */
export function SelectedChat({ state }: { state: MainViewState }) {
  const selection = useSelector(state, (main) => main.selection);
  if (!selection) return <EmptyPane tab={tabs[messagesTab]!} />;
  const { chatId, topicId, title, summary, messageId } = selection;
  const isForum = summary?.viewAsTopics ?? false;
  const key = `${chatId} ${topicId ?? 0} ${isForum} ${messageId ?? 0}`;
  if (summary && isForum && messageId === undefined) return <ForumSplitDetailPane key={key} chat={summary} />;
  const page = pageRef("chat", {
    chatId,
    topicId,
    title,
    messageId,
    seedMessage: summary?.lastMessage,
    showsBack: false,
    headerHeight: 60,
    showHeaderBorder: false,
    onClose: state.closeChat,
  });
  return <PageContent key={key} page={page} />;
}
