/*
 * Shows all archived chats as a single row in the layout of a chat row, whose styles it borrows.
 * The first chat supplies preview, time and failure state, so the caller's order decides what is
 * seen; the badge alone takes all chats into account. An empty list still gives a row, with an
 * empty preview and 0 for count and date.
 */
import { classNames } from "../../../base/classNames.ts";
import { UnreadBadge } from "../../../components/badge/UnreadBadge.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { ChatPreviewText } from "../../../components/labels/ChatPreviewText.tsx";
import { LastMessageTime } from "../../../components/labels/LastMessageTime.tsx";
import { DateText } from "../../../l10n/DateText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { nameWithMark } from "../../../people/nameWithMark.ts";
import type { ChatSummary } from "../../../records/ChatSummary.ts";
import text from "../../../theme/text.module.css";
import { chatDisplayTitle } from "../../model/chatDisplayTitle.ts";
import row from "./ChatRowView.module.css";

interface GroupAssistantRowProps {
  /** The archived chats, in their order. */
  chats: readonly ChatSummary[];
  /**
   * Dismissing the badge calls this once for the whole archive, without naming a chat.
   */
  onMarkRead?: () => void;
}

/** The whole archive as one row. */
export function GroupAssistantRow({ chats, onMarkRead }: GroupAssistantRowProps) {
  const { l10n } = useL10n();
  // Undefined for an empty archive, which is why each use below has a fallback or passes undefined
  // on.
  const latest = chats[0];
  // Muted chats count too: 2 unread messages in one chat and 5 in a muted one give 7. A chat
  // merely marked as unread adds nothing.
  const unread = chats.reduce((total, chat) => total + chat.unreadCount, 0);
  return (
    <div className={row.row}>
      <span className={row.avatar}>
        <span className={row.archive}>
          <AppIcon icon="archiveSolid" size={22} />
        </span>
        <span className={row.badge}>
          <UnreadBadge count={unread} muted onDismiss={onMarkRead} />
        </span>
      </span>
      <span className={classNames(text.lines, row.texts)}>
        <span className={classNames(row.titleLine, text.bodyLarge)}>
          <span className={text.oneLine}>{l10n("archivedChatsGroupAssistant")}</span>
        </span>
        <ChatPreviewText
          sender={latest && nameWithMark(latest.chatId, chatDisplayTitle(latest))}
          preview={latest?.lastMessageText ?? ""}
        />
      </span>
      <span className={row.end}>
        <LastMessageTime
          label={DateText.listLabel(latest?.lastMessageDate ?? 0)}
          isFailed={latest?.lastMessage?.isFailed}
        />
      </span>
    </div>
  );
}
