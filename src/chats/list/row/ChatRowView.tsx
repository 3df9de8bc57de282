/*
 * Draws a chat as a row: avatar with its unread mark, title over preview, and at the end either
 * time and state or, for a sponsored chat, a chip to join. `ChatRowView` hands the same
 * `ChatSummary` to small components, which pick what they show from its fields and keep no state
 * of their own. Taps on the badge and the chips are kept apart from the row's own gestures, so
 * whoever wraps the row can handle taps and pulls on the rest.
 */
import { classNames } from "../../../base/classNames.ts";
import { UnreadBadge } from "../../../components/badge/UnreadBadge.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { ChatName } from "../../../components/labels/ChatName.tsx";
import { ChatPreviewText } from "../../../components/labels/ChatPreviewText.tsx";
import { LastMessageTime } from "../../../components/labels/LastMessageTime.tsx";
import { RedDot } from "../../../components/labels/RedDot.tsx";
import { ChatAvatar } from "../../../components/pictures/ChatAvatar.tsx";
import { DateText } from "../../../l10n/DateText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import type { ChatSummary } from "../../../records/ChatSummary.ts";
import { CustomEmojiInText } from "../../../stickers/emoji/CustomEmojiInText.tsx";
import { nameColor } from "../../../theme/colors/nameColor.ts";
import text from "../../../theme/text.module.css";
import { useTheme } from "../../../theme/useTheme.ts";
import styles from "./ChatRowView.module.css";

interface ChatRowViewProps {
  chat: ChatSummary;
  /** Draws what is unread in the quiet colour, as if the chat were muted. */
  mutedBadges?: boolean;
  /** The chat is shown beside the list. */
  selected?: boolean;
  /**
   * Called when the badge is dismissed. Without it, a press on the badge goes on to the row like
   * one anywhere else.
   */
  onMarkRead?: () => void;
  onJoinSponsored?: () => void;
}

/** One chat of a list. */
export function ChatRowView(props: ChatRowViewProps) {
  const { chat, mutedBadges = false, selected = false, onMarkRead, onJoinSponsored } = props;
  const { l10n } = useL10n();
  const { miniApps } = useModels();
  // A chat without a user gives 0 as the bot's id, which matters just for the chip that opens the
  // mini app.
  const { chatId, title, userId: botUserId = 0 } = chat;
  const look = classNames(
    styles.row,
    chat.isPinned && styles.pinned,
    chat.isProxySponsored && styles.sponsored,
    selected && styles.selected,
  );
  return (
    <div className={look}>
      <span className={styles.avatar}>
        <ChatAvatar chat={chat} size={48} />
        <UnreadMark chat={chat} isQuiet={mutedBadges} onMarkRead={onMarkRead} />
      </span>
      <span className={classNames(text.lines, styles.texts)}>
        <TitleLine chat={chat} />
        <PreviewLine chat={chat} />
      </span>
      {chat.peerHasMainWebApp && (
        <Chip
          className={styles.open}
          label={l10n("miniAppOpen")}
          onTap={() => void miniApps.openMain({ botUserId, chatId, title })}
        />
      )}
      {chat.isProxySponsored ? (
        <Chip className={styles.join} label={l10n("chatListProxySponsorJoin")} onTap={onJoinSponsored} />
      ) : (
        <span className={styles.end}>
          <LastMessageTime
            label={DateText.listLabel(chat.lastMessageDate)}
            isFailed={chat.lastMessage?.isFailed}
          />
          <StateMark chat={chat} />
        </span>
      )}
    </div>
  );
}

/**
 * The count goes before the mark: a chat with 3 unread messages that is also marked as unread
 * shows the badge with 3, and the dot is left for a count of 0. Being muted quiets the badge but
 * not the dot, which turns quiet through `isQuiet` alone.
 */
function UnreadMark(props: { chat: ChatSummary; isQuiet: boolean; onMarkRead?: () => void }) {
  const { chat, isQuiet, onMarkRead } = props;
  if (chat.unreadCount > 0) {
    return (
      // Pulling the badge must not pull the row.
      <span className={styles.badge} onPointerDown={(event) => onMarkRead && event.stopPropagation()}>
        <UnreadBadge count={chat.unreadCount} muted={isQuiet || chat.isMuted} onDismiss={onMarkRead} />
      </span>
    );
  }
  return chat.isMarkedAsUnread ? (
    <span className={classNames(styles.badge, styles.dot)}>
      <RedDot muted={isQuiet} />
    </span>
  ) : null;
}

/**
 * Saved Messages get a translated title and strong type, but neither name colour nor emoji status,
 * even if the peer is premium.
 */
function TitleLine({ chat }: { chat: ChatSummary }) {
  const { l10n } = useL10n();
  // The two theme switches are independent: with colours off and status on, a premium name keeps
  // the usual colour and still has its emoji.
  const shows = useTheme((theme) => ({
    colors: theme.showPremiumNameColors,
    status: theme.showPremiumEmojiStatus,
  }));
  const { isSavedMessages, peerEmojiStatusId } = chat;
  const isPremium = !isSavedMessages && chat.peerIsPremium;
  // Strong type doesn't depend on the theme switches, and a sponsored chat has it as well.
  const isStrong = isSavedMessages || chat.peerIsPremium || chat.isProxySponsored;
  return (
    <span
      className={classNames(styles.titleLine, text.bodyLarge, isStrong && styles.strong)}
      style={isPremium && shows.colors ? { color: nameColor(chat.peerAccentColorId) } : undefined}
    >
      <ChatName chatId={chat.chatId} name={isSavedMessages ? l10n("savedMessagesTitle") : chat.title} />
      {isPremium && shows.status && peerEmojiStatusId !== 0n && (
        <CustomEmojiInText id={peerEmojiStatusId} className={styles.status} />
      )}
    </span>
  );
}

/**
 * A sponsored chat says that it is sponsored instead of showing a draft or message. Otherwise a
 * draft goes before the last message.
 */
function PreviewLine({ chat }: { chat: ChatSummary }) {
  const { l10n } = useL10n();
  if (chat.isProxySponsored) {
    return (
      <span className={classNames(styles.sponsor, text.oneLine, text.footnote)}>
        {l10n("chatListProxySponsor")}
      </span>
    );
  }
  // Trimming is for the test alone: a draft of nothing but spaces falls through to the last
  // message, while a real one is handed on with its spaces.
  return chat.draftText.trim() ? (
    <ChatPreviewText preview={chat.draftText} isDraft />
  ) : (
    <ChatPreviewText sender={chat.lastSenderName} preview={chat.lastMessageText} />
  );
}

/**
 * There is room for one icon, and the bell wins: a chat both muted and pinned shows no pin here,
 * though its row still has the pinned style.
 */
function StateMark({ chat }: { chat: ChatSummary }) {
  if (chat.isMuted) return <AppIcon icon="bellOffSolid" size={13} />;
  return chat.isPinned ? <AppIcon icon="pinSolid" size={12} /> : null;
}

/**
 * A button inside the row that can't be reached with the Tab key.
 */
function Chip({ className, label, onTap }: { className?: string; label: string; onTap?: () => void }) {
  return (
    <button
      type="button"
      tabIndex={-1}
      className={classNames(styles.chip, text.footnote, className)}
      onClick={(event) => {
        // Without this, the click would also reach the handlers around the row, and a tap on the
        // chip would count as one on the chat.
        event.stopPropagation();
        onTap?.();
      }}
    >
      {label}
    </button>
  );
}
