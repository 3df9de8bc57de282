import { useState } from "react";
import { NavHeader } from "../../components/NavHeader.tsx";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator, usePageState } from "../../navigation/usePage.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import page from "../../theme/page.module.css";
import { ChatRail } from "./ChatRail.tsx";
import styles from "./ForumTopicBrowserView.module.css";
import { TopicsPane } from "./TopicsPane.tsx";

/** The topics of a forum, beside the chats that one may want to go to instead. */
export function ForumTopicBrowserView({ chats, selected }: Pages["forumTopics"]["input"]) {
  const navigator = useNavigator();
  const [forum, setForum] = usePageState("forum", selected);
  const title = usePeople(forum.chatId, (people) => people.chat(forum.chatId)?.name);
  // The order of the moment in which the page opened: nothing moves away under a finger.
  const [rail] = useState(() => railOf(chats, selected));
  const choose = (chat: ChatSummary) => {
    if (chat.viewAsTopics) setForum(chat);
    else {
      const { chatId, title, lastMessage: seedMessage } = chat;
      void navigator.push("chat", { chatId, title, seedMessage });
    }
  };
  return (
    <div className={page.page}>
      <NavHeader title={title ?? forum.title} />
      <div className={styles.panes}>
        {/* On tablets the list of chats stands beside the page already. */}
        {rail.length > 1 && <ChatRail chats={rail} selectedId={forum.chatId} onChoose={choose} />}
        <TopicsPane key={forum.chatId} forum={forum} />
      </div>
    </div>
  );
}

/** Each chat once, the newest last message first. */
function railOf(chats: readonly ChatSummary[], selected: ChatSummary): readonly ChatSummary[] {
  const different = new Map([...chats, selected].map((chat) => [chat.chatId, chat]));
  return [...different.values()].sort((a, b) => b.lastMessageDate - a.lastMessageDate);
}
