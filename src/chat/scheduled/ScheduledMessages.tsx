import { useEffect, useReducer, useRef, useState } from "react";
import type * as td from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { Button } from "../../components/controls/Button.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { Account } from "../../models/Account.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { previewText } from "../../records/previewText.ts";
import { TDParse } from "../../records/TDParse.ts";
import text from "../../theme/text.module.css";
import { ChatOutbox } from "../model/outbox/ChatOutbox.ts";
import { expectedContent } from "../model/sending/expectedContent.ts";
import { localContent, shownKind } from "../model/sending/localContent.ts";
import { callOff } from "./callOff.ts";
import styles from "./ScheduledMessages.module.css";

/** What a chat's messages that are to be sent later say; each can be called off. */
export function ScheduledMessages({ chatId }: Pages["scheduledMessages"]["input"]) {
  const owner = useAccount();
  const { td: account } = owner;
  const { l10n } = useL10n();
  const [leaving, setLeaving] = useState<ReadonlySet<number>>(new Set());
  /** Called off, or sent because their time came: nobody can cancel those any more. */
  const [gone, setGone] = useState<ReadonlySet<number>>(new Set());
  const latestGone = useRef(gone);
  latestGone.current = gone;
  const list = useLoaded(async () => {
    const { messages } = await account.query({ "@type": "getChatScheduledMessages", chat_id: chatId });
    return messages.flatMap((message) => {
      const parsed = message && TDParse.message(message);
      return parsed ? { id: parsed.id, text: previewText(parsed), date: sendDate(message) } : [];
    });
  });
  const { reload } = list;
  useEffect(() => {
    const news = account.updates.listen((update) => {
      const isDeletion = update["@type"] === "updateDeleteMessages" && !update.from_cache;
      if (isDeletion && update.chat_id === chatId) setGone((ids) => new Set([...ids, ...update.message_ids]));
      const isSent = update["@type"] === "updateMessageSendSucceeded" && update.message.chat_id === chatId;
      const isNew = update["@type"] === "updateNewMessage" && update.message.chat_id === chatId;
      if (!(isNew || isSent) || !update.message.scheduling_state) return;
      const { id } = update.message;
      // TDLib deletes for a moment what Telegram has just taken.
      setGone((ids) => new Set([...ids].filter((other) => other !== id)));
      void reload();
    });
    return () => news.dispose();
  }, [account, chatId, reload]);
  const cancel = async (id: number) => {
    // Its time may have come while its user was asked.
    if (latestGone.current.has(id)) return showToast("refusedMissing");
    setLeaving((ids) => new Set(ids).add(id));
    try {
      await callOff(owner, chatId, id);
      showToast("composerScheduleCancelled");
    } catch (error) {
      showFailure(error, "chatDeleteActionsFailed");
    }
    setLeaving((ids) => new Set([...ids].filter((other) => other !== id)));
  };
  const known = list.value?.filter(({ id }) => !gone.has(id)) ?? [];
  const waiting = useWaiting(owner, chatId, cancel).filter(
    ({ part }) => !known.some(({ id }) => id === part.id),
  );
  const messages = [
    ...known.map((message) => ({
      ...message,
      key: `${message.id}`,
      isLeaving: leaving.has(message.id),
      cancel: () => void cancel(message.id),
    })),
    ...waiting,
  ];
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <h2 className={classNames(text.title, styles.title)}>{l10n("composerScheduledMessages")}</h2>
      {messages.length > 0 && (
        <ul className={styles.list} aria-label={l10n("composerScheduledMessages")}>
          {messages.map((message) => (
            <li key={message.key} className={styles.item}>
              <div className={text.lines}>
                <span dir="auto" className={classNames(text.body, text.twoLines, text.toRead)}>
                  {message.text}
                </span>
                <time className={text.footnote}>{DateText.separatorLabel(message.date)}</time>
              </div>
              <Button
                className={styles.cancel}
                busy={message.isLeaving}
                onTap={() => void cancelIfSure(message.cancel)}
              >
                {l10n("downloadManagerCancel")}
              </Button>
            </li>
          ))}
        </ul>
      )}
      {messages.length === 0 && list.isLoading && (
        <div className={styles.note}>
          <ProgressRing />
        </div>
      )}
      {messages.length === 0 && !list.isLoading && !list.hasFailed && (
        <p className={classNames(text.body, styles.note)}>{l10n("composerScheduledEmpty")}</p>
      )}
      {list.hasFailed && !list.isLoading && (
        <LoadFailure error={list.error} onRetry={() => void list.reload()} />
      )}
    </div>
  );
}

/** Its words are nowhere else. */
async function cancelIfSure(cancel: () => void): Promise<void> {
  const question = { title: "chatDeleteSingleMessageQuestion", confirmText: "chatDelete" } as const;
  if (await confirmDialog({ ...question, destructive: true })) cancel();
}

/** 0 for one that waits until the other user is online. */
function sendDate({ scheduling_state: state }: td.message): number {
  return state?.["@type"] === "messageSchedulingStateSendAtDate" ? state.send_date : 0;
}

/** What the program itself still holds, such as a text behind pictures that are being made smaller. */
function useWaiting(account: Account, chatId: number, cancel: (messageId: number) => Promise<void>) {
  const box = ChatOutbox.of(account, chatId);
  const [, update] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const changes = box.changes.listen(update);
    return () => changes.dispose();
  }, [box]);
  return box.entries.flatMap(({ state, sendDate, parts }, entry) => {
    if (sendDate === undefined || state === "refused") return [];
    return parts
      .filter(({ takenBackAt }) => !takenBackAt)
      .map((part, index) => ({
        part,
        key: `waiting ${entry} ${index}`,
        text: TDParse.messageText(
          localContent(part.content, account.files) ?? expectedContent(shownKind(part.content)),
        ),
        date: sendDate,
        isLeaving: false,
        cancel: () => {
          // TDLib may have it by now.
          if (part.id !== undefined) return void cancel(part.id);
          box.takeBack(part);
          showToast("composerScheduleCancelled");
        },
      }));
  });
}
