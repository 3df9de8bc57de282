/*
 * Lists shortcuts to the user's album, saved messages, read-later list, files and videos. The rows
 * are built as plain data on each render and then drawn in one loop, so order and content are
 * settled in the array. Each opens its page through onOpenPage; only saved messages have work to
 * do before that.
 */
import { Fragment } from "react";
import { useSelector } from "../../base/useSelector.ts";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useTelegramText } from "../../l10n/useTelegramText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";
import { useMe } from "../../people/usePeople.ts";
import { fillUnderWhite } from "../../theme/colors/fillUnderWhite.ts";
import { makePrivateChat } from "../makePrivateChat.ts";
import styles from "./ShortcutsCard.module.css";

/**
 * The icon doubles as the React key of the row, so no two shortcuts may share one.
 */
interface Shortcut {
  /**
   * Passed to the row as it stands: some shortcuts give a text key, others a text that is already
   * translated.
   */
  readonly title: string;
  readonly icon: AppIconName;
  readonly color: string;
  /**
   * Missing counts as 0, which shows no badge. From 1 to 99 the number itself appears, and 100
   * becomes "99+".
   */
  readonly count?: number;
  readonly open: () => void;
}

/** What the user keeps and has sent. */
export function ShortcutsCard({ onOpenPage }: { onOpenPage: (page: PageRef) => void }) {
  const { l10n } = useL10n();
  const texts = useTelegramText();
  const account = useAccount();
  const unread = useSelector(account.readLater, (store) => store.unreadCount);
  const openSaved = async () => {
    const { myId } = account.people;
    // The page needs this chat to exist, so it opens only afterwards. The chat with oneself bears
    // one's own id, which is why myId serves as user id here and as chat id below.
    await makePrivateChat(account, myId);
    onOpenPage(pageRef("chat", { chatId: myId, title: l10n("savedMessagesTitle") }));
  };
  // Opens shared media with chat id 0 instead of a particular chat. The title key decides about
  // the tabs as well: videos hide them, files keep them.
  const openMedia = (initialTab: number, titleKey: "sharedMediaVideos" | "topicPostContentFile") =>
    onOpenPage(
      pageRef("sharedMedia", {
        chatId: 0,
        title: texts(titleKey),
        initialTab,
        titleKey,
        hideTabs: titleKey === "sharedMediaVideos",
      }),
    );
  const saved: Shortcut = {
    title: "savedMessagesTitle",
    icon: "savedMessagesSolid",
    color: "#16b0a0",
    // If the chat can't be made, the page is not opened and the error is shown here, as open
    // itself returns nothing to catch.
    open: () => void openSaved().catch((error) => showFailure(error, "loadFailed")),
  };
  // Turns true once the user's own record is there, and the saved messages then join the list in
  // second place.
  const isSomebody = useMe() !== undefined;
  const shortcuts: readonly Shortcut[] = [
    {
      title: "chatInfoAlbum",
      icon: "photoSolid",
      color: "#3c8cf0",
      // The id is read at the tap, not when the list is built.
      open: () => onOpenPage(pageRef("profileAlbum", { userId: account.people.myId })),
    },
    // An empty account has nobody in it who could write to themselves.
    ...(isSomebody ? [saved] : []),
    {
      title: "readLaterTitle",
      icon: "clockSolid",
      color: "#f5a623",
      count: unread,
      open: () => onOpenPage(pageRef("readLaterInbox", {})),
    },
    {
      title: texts("topicPostContentFile"),
      icon: "fileSolid",
      color: "#9b7be8",
      open: () => openMedia(1, "topicPostContentFile"),
    },
    {
      title: texts("sharedMediaVideos"),
      icon: "videoSolid",
      color: "#fa5151",
      open: () => openMedia(4, "sharedMediaVideos"),
    },
  ];
  return (
    <SettingsCard>
      {shortcuts.map(({ title, icon, color, count = 0, open }, index) => (
        <Fragment key={icon}>
          {index > 0 && <InsetDivider inset={58} />}
          <SettingsRow
            title={title}
            leading={
              <span className={styles.icon} style={{ background: fillUnderWhite(color) }}>
                <AppIcon icon={icon} size={18} />
              </span>
            }
            badge={count > 0 ? (count > 99 ? "99+" : String(count)) : ""}
            onTap={open}
          />
        </Fragment>
      ))}
    </SettingsCard>
  );
}
