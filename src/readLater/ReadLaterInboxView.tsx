import { useRef } from "react";
import { classNames } from "../base/classNames.ts";
import { withTimeout } from "../base/timing.ts";
import { useSelector } from "../base/useSelector.ts";
import { NavHeader } from "../components/NavHeader.tsx";
import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import type { Pages } from "../navigation/Pages.ts";
import { useNavigator } from "../navigation/usePage.ts";
import { TdError } from "../tdlib/TdError.ts";
import text from "../theme/text.module.css";
import { useTheme } from "../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../theme/wallpaper/ChatWallpaperLayer.tsx";
import { ReadLaterCard } from "./ReadLaterCard.tsx";
import styles from "./ReadLaterInboxView.module.css";
import { ReadLaterItem } from "./ReadLaterItem.ts";

const answerLimitMs = 8_000;

/** The messages that the user put aside to read later. */
export function ReadLaterInboxView({ showsBack }: Pages["readLaterInbox"]["input"]) {
  const { l10n } = useL10n();
  const { td, readLater } = useAccount();
  const navigator = useNavigator();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const items = useSelector(readLater, (store) => store.items);
  /** Counts taps: an answer that comes after the next one opens nothing. */
  const latestTap = useRef(0);

  const open = async ({ chatId, messageId, chatTitle }: ReadLaterItem) => {
    latestTap.current += 1;
    const tap = latestTap.current;
    const isStillHere = navigator.markPlace();
    await readLater.markRead(chatId, messageId).catch(showFailure);
    const request = { "@type": "getMessage", chat_id: chatId, message_id: messageId } as const;
    const failure = await withTimeout(td.query(request), answerLimitMs).then(
      () => undefined,
      (error: unknown) => error,
    );
    if (tap !== latestTap.current || !isStillHere()) return;
    if (!failure) void navigator.push("chat", { chatId, title: chatTitle, messageId });
    else if (!TdError.saysGone(failure)) showFailure(failure);
    else if (await confirmRemoval()) await readLater.remove(chatId, messageId);
  };
  const remove = async ({ chatId, messageId }: ReadLaterItem) => {
    await readLater.remove(chatId, messageId);
    showToast("readLaterRemoved");
  };

  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <NavHeader title="readLaterTitle" showBack={showsBack} />
      {items.length === 0 ? (
        <p className={classNames(styles.empty, text.body)}>{l10n("readLaterEmpty")}</p>
      ) : (
        <ul className={styles.list}>
          {items.map((item) => (
            <ReadLaterCard
              key={ReadLaterItem.key(item)}
              item={item}
              onOpen={() => void open(item).catch(showFailure)}
              onRemove={() => void remove(item).catch(showFailure)}
            />
          ))}
        </ul>
      )}
    </ChatWallpaperLayer>
  );
}

function confirmRemoval(): Promise<boolean> {
  return confirmDialog({
    title: "readLaterUnavailableTitle",
    message: "readLaterUnavailableBody",
    confirmText: "readLaterRemove",
    destructive: true,
  });
}
