import { useContext, useEffect, useLayoutEffect, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { TopicGroupDisplayPreference } from "../../navigation/TopicGroupDisplayPreference.ts";
import { PageContext, useClosePage, useNavigator, usePageBack } from "../../navigation/usePage.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { FeedComposer } from "./FeedComposer.tsx";
import { FeedHeader } from "./FeedHeader.tsx";
import { FeedList } from "./FeedList.tsx";
import { ForumFeeds } from "./ForumFeeds.ts";
import { PinnedPost } from "./PinnedPost.tsx";
import styles from "./TopicChatView.module.css";
import { TopicFilter } from "./TopicFilter.tsx";

type TopicChatProps = Pages["topicChat"]["input"];

/** A forum as feeds of posts: those of one topic, or of all. */
export function TopicChatView(props: TopicChatProps) {
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <div className={styles.screen}>
        <OpenFeed key={props.chat.chatId} {...props} />
      </div>
    </ChatWallpaperLayer>
  );
}

function OpenFeed({ chat, topicId, isFromChat, showsBack = true, onShowChat }: TopicChatProps) {
  const account = useAccount();
  const models = useModels();
  const navigator = useNavigator();
  const close = useClosePage();
  const back = usePageBack();
  const { chatId } = chat;
  const page = useContext(PageContext);
  const [feeds] = useState(() => ForumFeeds.open(chat, topicId, account, models, page));
  useLayoutEffect(() => {
    feeds.start();
    return () => feeds.leave();
  }, [feeds]);
  useEffect(() => void account.topics.of(chatId).load(), [account, chatId]);
  const feed = useSelector(feeds, () => feeds.current);
  const title = useSelector(feed.model, (model) => model.title);

  const showChat = () => {
    TopicGroupDisplayPreference.set(models.platform.preferences, "chat");
    if (onShowChat) onShowChat();
    else if (isFromChat) close();
    else void navigator.push("chat", { chatId, title, showsBack: true });
  };
  const openSettings = async () => {
    if (await navigator.push("topicChatSettings", { chatId, title })) close();
  };
  return (
    <>
      <FeedHeader
        chatId={chatId}
        title={title}
        onBack={showsBack ? (back ?? undefined) : undefined}
        onShowChat={showChat}
        onOpenSettings={() => void openSettings()}
      >
        <TopicFilter feeds={feeds} chatId={chatId} />
      </FeedHeader>
      <PinnedPost feeds={feeds} feed={feed} />
      <FeedList key={feed.topicId ?? "all"} feeds={feeds} feed={feed} />
      <FeedComposer key={`write ${feed.topicId}`} feeds={feeds} feed={feed} />
    </>
  );
}
