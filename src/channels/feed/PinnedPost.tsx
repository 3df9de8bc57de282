import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { previewText } from "../../records/previewText.ts";
import text from "../../theme/text.module.css";
import type { ForumFeeds } from "./ForumFeeds.ts";
import styles from "./PinnedPost.module.css";
import { showComments } from "./showComments.tsx";
import type { TopicFeed } from "./TopicFeed.ts";

/** The post that was pinned last; a tap shows it whole, and the reader stays where they are. */
export function PinnedPost({ feeds, feed }: { feeds: ForumFeeds; feed: TopicFeed }) {
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const { model } = feed;
  const message = useSelector(model, (chat) => chat.pinnedMessages[0]);
  if (!message) return null;
  const open = () => {
    const { chatId, title } = model;
    const post = feed.posts.find(({ messageIds }) => messageIds.includes(message.id));
    if (post) void showComments(feeds, feed, post);
    else void navigator.push("chat", { chatId, title, topicId: message.topicId, messageId: message.id });
  };
  return (
    <Pressable className={`${text.footnote} ${styles.pinned}`} onTap={open}>
      <AppIcon icon="pinSolid" size={13} />
      <span dir="auto" className={text.oneLine}>
        {l10n("topicChatPinnedPrefix")}
        {previewText(message)}
      </span>
    </Pressable>
  );
}
