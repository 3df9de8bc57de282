import { useEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePeople } from "../../people/usePeople.ts";
import text from "../../theme/text.module.css";
import { agreesToStars } from "../agreesToStars.ts";
import { SenderChooser } from "../composer/bar/SenderChooser.tsx";
import { joinChat } from "../model/actions/joinChat.ts";
import { PostingIdentities } from "../model/header/PostingIdentities.ts";
import { ChatOutbox } from "../model/outbox/ChatOutbox.ts";
import { SlowModeWait } from "../slowMode/SlowModeWait.tsx";
import { useSlowModeWait } from "../slowMode/useSlowModeWait.ts";
import type { MessageThread } from "./MessageThread.ts";
import type { ReplyDraft } from "./ReplyDraft.ts";
import styles from "./ReplyField.module.css";

interface ReplyFieldProps {
  thread: Pick<MessageThread, "addListener" | "send"> & Partial<Pick<MessageThread, "answersIn" | "hurdle">>;
  draft: ReplyDraft;
  /** The text that stands in the empty field. */
  hint: string;
  /** TDLib has taken it. */
  onSent?: () => void;
  /** Telegram has it, maybe long after the field is gone. */
  onArrived?: () => void;
}

/** Takes what the user answers in a thread. Refused words come back, and stay when the user may not answer any more. */
export function ReplyField({ thread, draft, hint, onSent, onArrived }: ReplyFieldProps) {
  const { l10n, t } = useL10n();
  const account = useAccount();
  const field = useRef<HTMLTextAreaElement>(null);
  const answered = useSelector(draft, (model) => model.answered);
  const answeredName = usePeople(answered?.senderId ?? 0, (people) => people.nameOf(answered?.senderId ?? 0));
  const value = useSelector(draft, (model) => model.text);
  const leaving = useSelector(draft, (model) => model.leaving);
  const hurdle = useSelector(thread, (model) => model.hurdle);
  const answersIn = useSelector(thread, (model) => model.answersIn ?? 0);
  const wait = useSlowModeWait(answersIn);
  const canSend = value.trim() !== "" && !hurdle && wait === 0;
  const answeredId = answered?.id;
  useEffect(() => draft.keepHere(), [draft]);
  useEffect(() => {
    if (answeredId !== undefined) field.current?.focus();
  }, [answeredId]);

  const release = useRef<() => void>(undefined);
  const endComposition = () => {
    release.current?.();
    release.current = undefined;
  };
  useEffect(() => endComposition, [draft]);

  const send = () => {
    if (!canSend) return;
    const reply = draft.take();
    const sendAs = answersIn === 0 ? undefined : ChatOutbox.of(account, answersIn).shownSender;
    field.current?.focus();
    const fail = (error: unknown) => {
      draft.giveBack(reply);
      showFailure(error, "momentsReplyFailed");
    };
    void draft.inTurn(async () => {
      try {
        const delivery = await thread.send(
          reply.text,
          agreesToStars,
          () => draft.hasLeft(reply),
          reply.answered?.id,
          sendAs,
        );
        if (!delivery) return draft.giveBack(reply);
        delivery.arrived.then(onArrived, fail);
        onSent?.();
      } catch (error) {
        fail(error);
      }
    });
  };
  const prompt = answered ? t("momentsReplyToUserPlaceholder", { value1: answeredName }) : hint;
  return (
    <div className={styles.composer}>
      {answered && (
        <div className={styles.answered}>
          <span dir="auto" className={classNames(text.footnote, text.oneLine, styles.answeredName)}>
            {t("momentsReplyToUser", { value1: answeredName })}
          </span>
          <IconButton
            icon="close"
            size={16}
            target={28}
            label={l10n("downloadManagerCancel")}
            onTap={() => {
              draft.answered = undefined;
            }}
          />
        </div>
      )}
      {leaving.map((reply, index) => (
        <p key={index} className={classNames(text.footnote, styles.leaving)}>
          <AppIcon icon="clock" size={12} label={l10n("momentsSending")} />
          <span dir="auto" className={text.oneLine}>
            {reply.text}
          </span>
        </p>
      ))}
      {hurdle && <Hurdle chatId={answersIn} reason={hurdle} />}
      {!hurdle && answersIn !== 0 && <CommentSender chatId={answersIn} />}
      <textarea
        autoComplete="off"
        dir="auto"
        ref={field}
        className={classNames(text.body, styles.field)}
        hidden={hurdle !== undefined && value === ""}
        readOnly={hurdle !== undefined}
        rows={1}
        value={value}
        placeholder={prompt}
        aria-label={prompt}
        onChange={(event) => {
          draft.text = event.target.value;
        }}
        onCompositionStart={() => {
          release.current ??= draft.hold();
        }}
        onCompositionEnd={endComposition}
        onBlur={endComposition}
        onKeyDown={(event) => {
          if (event.key !== "Enter" || event.shiftKey) return;
          event.preventDefault();
          send();
        }}
      />
      {!hurdle && wait === 0 && (
        <IconButton
          icon="sendSolid"
          label={l10n("composerSend")}
          color={canSend ? "var(--brand)" : "var(--color-tertiary-label)"}
          disabled={!canSend}
          onTap={send}
        />
      )}
      {!hurdle && wait > 0 && <SlowModeWait seconds={wait} />}
    </div>
  );
}

/** As whom the user comments. The chat with the comments needn't be open. */
function CommentSender({ chatId }: { chatId: number }) {
  const account = useAccount();
  const identities = PostingIdentities.of(account, chatId);
  useEffect(() => {
    const close = identities.open();
    void identities.renew();
    return close;
  }, [identities]);
  return <SenderChooser identities={identities} className={styles.sender} />;
}

/** Who only has to join for it can do so here. */
function Hurdle({ chatId, reason }: { chatId: number; reason: TextKey }) {
  const { l10n } = useL10n();
  const { td } = useAccount();
  const className = classNames(text.callout, styles.hurdle);
  if (reason !== "chatJoinToWrite") return <p className={className}>{l10n(reason)}</p>;
  const join = async () => {
    if (!(await joinChat(td, chatId))) showToast("chatJoinRequestSent", td);
  };
  return (
    <Pressable className={classNames(className, styles.join)} onTap={() => void join().catch(showFailure)}>
      {l10n(reason)}
    </Pressable>
  );
}
