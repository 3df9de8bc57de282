/*
 * Puts up a tall sheet with the answers to one message and a field for writing another. The thread
 * and the draft are made once per call and handed down to the components, which read the thread
 * through useSelector, so its state, replies and isSending decide what is drawn. Mounting the
 * sheet opens the thread; its state then picks between progress, failure, a note and the list.
 * What is typed goes into the draft as well as the field, and a send goes through the thread
 * before onSent is told.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { Account } from "../../models/Account.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import { agreesToStars } from "../agreesToStars.ts";
import { TelegramRichText } from "../richText/TelegramRichText.tsx";
import { showFailure } from "../showFailure.ts";
import { MessageThread } from "./MessageThread.ts";
import { ReplyDraft } from "./ReplyDraft.ts";
import styles from "./showReplies.module.css";

interface RepliesRequest {
  readonly account: Account;
  readonly chatId: number;
  readonly messageId: number;
  /** Called for each answer that Telegram took, also when the sheet is closed by then. */
  readonly onSent: () => void;
}

/** Shows the answers to a message, and takes new ones; resolves when the sheet is closed. */
export async function showReplies({ account, chatId, messageId, onSent }: RepliesRequest): Promise<void> {
  // Made here and not in a component, so that a render can't replace it: a new thread would run
  // the opening effect again.
  const thread = new MessageThread(account.td, chatId, messageId);
  const draft = new ReplyDraft(account.people.myId, chatId, messageId);
  await showAdaptiveSheet(
    (close) => <Replies thread={thread} draft={draft} onSent={onSent} onClose={close} />,
    { isTall: true, label: AppStrings.t("messageRepliesTitle") },
  );
}

interface FieldProps {
  thread: MessageThread;
  draft: ReplyDraft;
  onSent: () => void;
}

function Replies({ onClose, ...field }: FieldProps & { onClose: () => void }) {
  const { thread } = field;
  const { l10n } = useL10n();
  // Whatever open() returns becomes the effect's cleanup, so a function from it runs when the
  // sheet goes away.
  useEffect(() => thread.open(), [thread]);
  // The field is there while answers load, so writing can begin before sending can; "failed" and
  // "unavailable" take it away.
  const state = useSelector(thread, (model) => model.state);
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <header className={styles.header}>
        <AppIcon icon="comments" size={22} color="var(--brand)" />
        <h2 className={classNames(text.title, text.oneLine, styles.title)}>{l10n("messageRepliesTitle")}</h2>
        <IconButton icon="close" label={l10n("musicPlayerClose")} onTap={() => onClose()} />
      </header>
      <Body thread={thread} />
      {(state === "loading" || state === "here") && <Field {...field} />}
    </div>
  );
}

function Body({ thread }: { thread: MessageThread }) {
  const state = useSelector(thread, (model) => model.state);
  const replies = useSelector(thread, (model) => model.replies);
  const list = useRef<HTMLUListElement>(null);
  /** Somebody who reads further up stays there when others write. */
  const isAtEnd = useRef(true);
  const { id: newest, isOutgoing: isOwn } = replies.at(-1) ?? {};
  // Runs before the browser paints, so the list isn't seen at its old place first. It depends on
  // the newest id, so a change to an older answer doesn't move the reader; a new one of the user's
  // own scrolls down from anywhere.
  useLayoutEffect(() => {
    if (newest !== undefined && (isOwn || isAtEnd.current))
      list.current?.scrollTo(0, list.current.scrollHeight);
  }, [newest, isOwn]);
  // Has to come before the check for an empty list, or a thread that is still loading could be
  // shown as one without answers.
  if (state === "loading")
    return (
      <div className={styles.middle}>
        <ProgressRing />
      </div>
    );
  if (state === "failed") return <LoadFailure onRetry={() => void thread.load()} />;
  if (state === "unavailable" || replies.length === 0)
    return (
      <div className={styles.middle}>
        <EmptyState
          compact
          icon="comments"
          title={state === "unavailable" ? "messageRepliesUnavailable" : "messageRepliesEmpty"}
        />
      </div>
    );
  return (
    <ul
      ref={list}
      className={styles.list}
      onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) => {
        // Less than 40 pixels from the bottom counts as the end: a height of 1000, scrolled to 370
        // with 600 in view, leaves 30, so the list follows; scrolled to 350 it leaves 50 and
        // stays. A ref holds this without a render at each scroll event.
        isAtEnd.current = scrollHeight - scrollTop - clientHeight < 40;
      }}
    >
      {replies.map((reply) => (
        <Reply key={reply.id} message={reply} />
      ))}
    </ul>
  );
}

function Reply({ message }: { message: ChatMessage }) {
  const { l10n } = useL10n();
  const { senderId = 0 } = message;
  const name = usePeople(senderId, (people) => people.nameOf(senderId));
  const photo = usePeople(senderId, (people) => people.party(senderId)?.photo);
  return (
    <li className={styles.reply}>
      <PhotoAvatar title={name} photo={photo} size={36} />
      <div className={styles.box}>
        <div className={styles.line}>
          <span dir="auto" className={classNames(text.footnote, text.oneLine, styles.name)}>
            {name}
          </span>
          {message.isSending && <AppIcon icon="clock" size={12} label={l10n("momentsSending")} />}
          {message.isFailed && (
            <AppIcon
              icon="warningCircle"
              size={14}
              color="var(--tag-red)"
              label={l10n("refusedByTelegram")}
            />
          )}
          <time className={classNames(text.caption, styles.time)}>{DateText.listLabel(message.date)}</time>
        </div>
        <TelegramRichText
          className={text.body}
          text={message.text || l10n("chatSearchMessageResultLabel")}
          entities={message.textEntities}
        />
      </div>
    </li>
  );
}

function Field({ thread, draft, onSent }: FieldProps) {
  const { l10n } = useL10n();
  // Read from the draft at mounting, so a field that went away when loading failed comes back with
  // what was typed.
  const [value, setValue] = useState(() => draft.text);
  const field = useRef<HTMLTextAreaElement>(null);
  const isSending = useSelector(thread, (model) => model.isSending);
  const isLoading = useSelector(thread, (model) => model.state === "loading");
  const trimmed = value.trim();
  const canSend = trimmed !== "" && !isSending && !isLoading;
  const write = (text: string) => {
    setValue(text);
    draft.text = text;
  };
  const send = async () => {
    // Enter gets here without passing the disabled button, so blank text, a running send and a
    // loading thread have to be stopped here too.
    if (!canSend) return;
    // Who opens the sheet again meanwhile mustn't send it twice.
    draft.text = "";
    // The field keeps its text until the thread answers true. On false or an error the text goes
    // back into the draft, but ||= does so only while that is empty, so anything written there
    // meanwhile wins.
    try {
      if (await thread.send(trimmed, agreesToStars)) {
        setValue("");
        onSent();
      } else draft.text ||= value;
    } catch (error) {
      draft.text ||= value;
      showFailure("momentsReplyFailed", error);
    }
    // A tap on the button may have moved the focus away; the ref is null if the sheet has closed
    // by now.
    field.current?.focus();
  };
  return (
    <div className={styles.composer}>
      <textarea
        ref={field}
        className={classNames(text.body, styles.field)}
        rows={1}
        value={value}
        readOnly={isSending}
        placeholder={l10n("topicChatBeKindPrompt")}
        aria-label={l10n("topicChatBeKindPrompt")}
        onChange={(event) => write(event.target.value)}
        onKeyDown={(event) => {
          // Shift+Enter is left to the textarea as a line break, and an Enter that confirms an
          // input method's composition isn't a send.
          if (event.key !== "Enter" || event.shiftKey || event.nativeEvent.isComposing) return;
          event.preventDefault();
          void send();
        }}
      />
      <IconButton
        icon="sendSolid"
        label={l10n("composerSend")}
        color={canSend ? "var(--brand)" : "var(--color-tertiary-label)"}
        disabled={!canSend}
        onTap={() => void send()}
      />
    </div>
  );
}
