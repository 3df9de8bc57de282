import { useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { PagedRows } from "../../components/rows/PagedRows.tsx";
import { listed } from "../../l10n/listed.ts";
import { useDateText } from "../../l10n/useDateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { MessagePicture } from "../../media/images/MessagePicture.tsx";
import { showPhotos } from "../../media/images/showPhotos.tsx";
import { coverLabel, SpoilerCover, useSpoiler } from "../../media/spoilers/SpoilerCover.tsx";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator, usePageModel } from "../../navigation/usePage.ts";
import { useWriter } from "../../people/useWriter.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { previewText } from "../../records/previewText.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { fitSize, largeEnough } from "../bubbles/mediaSizes.ts";
import styles from "./PinnedMessagesView.module.css";
import { PinnedPages } from "./PinnedPages.ts";

/** Before it is measured. */
const cardHeight = 120;

/** All pinned messages of a chat, the newest first. */
export function PinnedMessagesView({ chatId, topicId, title }: Pages["pinnedMessages"]["input"]) {
  const { l10n } = useL10n();
  const account = useAccount();
  const pinned = usePageModel("pinned", () => new PinnedPages(account, chatId, topicId));
  return (
    <div className={page.page}>
      <NavHeader title="chatInfoPinnedHighlights" />
      <PagedRows
        list={pinned}
        label={l10n("chatInfoPinnedHighlights")}
        rowHeight={cardHeight}
        isMeasured
        keyOf={({ id }) => id}
        empty={<EmptyState icon="pin" title="pinnedMessagesEmpty" />}
        className={styles.list}
      >
        {(message) => <Card chatId={chatId} topicId={topicId} title={title} message={message} />}
      </PagedRows>
    </div>
  );
}

interface CardProps {
  chatId: number;
  topicId?: number;
  title: string;
  message: ChatMessage;
}

function Card({ chatId, topicId, title, message }: CardProps) {
  const navigator = useNavigator();
  const { listLabel } = useDateText();
  const { name, photo } = useWriter(message, title);
  const words = previewText(message);
  const caption = message.isPlaceholder ? "" : words;
  // A file is named; its preview says little.
  const hasPicture = message.image !== undefined && !message.document;
  return (
    <div className={styles.card}>
      <Pressable
        className={styles.target}
        label={listed(name, words)}
        onTap={() => void navigator.push("chat", { chatId, topicId, title, messageId: message.id })}
      />
      <div className={styles.head}>
        <PhotoAvatar title={name} photo={photo} size={36} />
        <div className={text.lines}>
          <span dir="auto" className={classNames(text.body, text.oneLine, styles.name)}>
            {name}
          </span>
          <span className={classNames(text.footnote, styles.date)}>{listLabel(message.date)}</span>
        </div>
      </div>
      {hasPicture && <Media chatId={chatId} message={message} />}
      {(!hasPicture || caption !== "") && (
        <p
          dir="auto"
          className={classNames(text.toRead, styles.text)}
          data-below-media={hasPicture || undefined}
        >
          {words}
        </p>
      )}
    </div>
  );
}

function Media({ chatId, message }: Pick<CardProps, "chatId" | "message">) {
  const { l10n } = useL10n();
  const { video: playback } = useModels();
  const { td } = useAccount();
  const target = useRef<HTMLButtonElement>(null);
  const { image, imageWidth, imageHeight, video } = message;
  const action = video ? "musicPlayerPlay" : "fileDetailOpen";
  const size = largeEnough(
    fitSize({ width: imageWidth, height: imageHeight }, 320, 360, { width: 320, height: 220 }),
  );
  const open = () => {
    if (video) playback.playMessage(chatId, message);
    else void showPhotos(td, message, { items: [message] }, target.current);
  };
  const { isCovered, onTap } = useSpoiler(message, open);
  return (
    <Pressable
      ref={target}
      className={styles.media}
      style={{ width: size.width, aspectRatio: size.width / size.height }}
      label={isCovered ? coverLabel(message) : l10n(action)}
      onTap={onTap}
    >
      {isCovered ? (
        <SpoilerCover message={message} />
      ) : (
        <MessagePicture image={image} cornerRadius={8} fit="contain" className={styles.picture} />
      )}
      {video && !isCovered && (
        <span className={styles.play}>
          <AppIcon icon="playSolid" size={22} />
        </span>
      )}
    </Pressable>
  );
}
