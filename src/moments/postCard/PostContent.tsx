import { useMemo } from "react";
import { emptyList } from "../../base/emptyList.ts";
import { AlbumTileView } from "../../chat/bubbles/album/AlbumTileView.tsx";
import { isFileAlbum } from "../../chat/bubbles/album/albumMessages.ts";
import {
  buildTelegramMediaAlbumLayout,
  type MediaAlbumLayout,
} from "../../chat/bubbles/album/buildTelegramMediaAlbumLayout.ts";
import { FileAlbum } from "../../chat/bubbles/album/FileAlbum.tsx";
import { useBubbleWidth } from "../../chat/bubbles/BubbleWidth.ts";
import { contentViews } from "../../chat/bubbles/contentViews.ts";
import { messageKind } from "../../chat/bubbles/messageKind.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { Post } from "./Post.ts";
import styles from "./PostContent.module.css";
import { postInteractions } from "./postInteractions.ts";

/** On each side of what a card holds. */
const cardInset = 14;
const nearlyFull = 0.85;

/** The pictures of a post in a card of this width; undefined when it has none. */
export function pictureLayout({ messages }: Post, cardWidth: number): MediaAlbumLayout | undefined {
  if (!messages.every((message) => ["image", "video"].includes(messageKind(message)))) return undefined;
  const items = messages.map(({ imageWidth, imageHeight }) => ({ width: imageWidth, height: imageHeight }));
  const width = cardWidth - 2 * cardInset;
  const layout = buildTelegramMediaAlbumLayout(items, {
    width,
    minRowHeight: 92,
    maxRowHeight: 280,
    maxSingleHeight: 420,
    minSingleHeight: 140,
  });
  // A narrow strip beside a picture looks like a mistake.
  if (layout.width < nearlyFull * width || layout.tiles.length !== 1) return layout;
  return { ...layout, width, tiles: layout.tiles.map((tile) => ({ ...tile, width })) };
}

/** What a post brings beside its words: pictures, files, a poll, a sound. */
export function PostContent({ post }: { post: Post }) {
  const { messages } = post;
  const account = useAccount();
  const models = useModels();
  const navigator = useNavigator();
  const width = useBubbleWidth();
  const interactions = useMemo(
    () => postInteractions(post, account, models, navigator),
    [post, account, models, navigator],
  );
  const bare = useMemo(() => messages.map(withoutSurroundings), [messages]);
  const layout = pictureLayout(post, width);
  if (layout)
    return (
      <div className={styles.pictures} style={{ width: layout.width, height: layout.height }}>
        {layout.tiles.map((tile, index) => (
          <AlbumTileView
            key={messages[index]!.id}
            message={messages[index]!}
            tile={tile}
            hiddenCount={index === layout.tiles.length - 1 ? messages.length - layout.tiles.length : 0}
            interactions={interactions}
          />
        ))}
      </div>
    );
  const props = { isOutgoing: false, isRead: true, interactions };
  if (messages.length > 1 && isFileAlbum(messages))
    return (
      <div className={styles.card}>
        <FileAlbum {...props} messages={bare} />
      </div>
    );
  return bare.map((message) => {
    const kind = messageKind(message);
    if (kind === "text") return null;
    const View = contentViews[kind];
    return (
      <div key={message.id} className={styles.card}>
        <View {...props} message={message} />
      </div>
    );
  });
}

/** The card has its own place for words, time, views and reactions. */
function withoutSurroundings(message: ChatMessage): ChatMessage {
  return {
    ...message,
    date: 0,
    viewCount: 0,
    isEdited: false,
    isPlaceholder: true,
    reactions: emptyList,
    replyToMessageId: undefined,
    replyToQuote: undefined,
  };
}
