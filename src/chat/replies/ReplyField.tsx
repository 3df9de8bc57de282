import { useEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import { agreesToStars } from "../agreesToStars.ts";
import type { MessageThread } from "./MessageThread.ts";
import type { ReplyDraft } from "./ReplyDraft.ts";
import styles from "./ReplyField.module.css";

interface ReplyFieldProps {
  thread: Pick<MessageThread, "addListener" | "send" | "state">;
  draft: ReplyDraft;
  /** The text that stands in the empty field. */
  hint: string;
  /** The answer in the thread that this one answers. */
  answered?: ChatMessage;
  /** Sent words take it along, and bring it back when they are refused. */
  onAnswer?: (answered: ChatMessage | undefined) => void;
  /** TDLib has taken it. */
  onSent?: () => void;
  /** Telegram has it, maybe long after the field is gone. */
  onArrived?: () => void;
}

/** Takes what the user answers in a thread. Refused words come back. */
export function ReplyField({ thread, draft, hint, answered, onAnswer, onSent, onArrived }: ReplyFieldProps) {
  const { l10n } = useL10n();
  const field = useRef<HTMLTextAreaElement>(null);
  const latest = useRef(answered);
  latest.current = answered;
  const value = useSelector(draft, (model) => model.text);
  const leaving = useSelector(draft, (model) => model.leaving);
  const isLoading = useSelector(thread, (model) => model.state === "loading");
  const canSend = value.trim() !== "" && !isLoading;
  const answeredId = answered?.id;
  useEffect(() => {
    if (answeredId !== undefined) field.current?.focus();
  }, [answeredId]);

  const send = () => {
    if (!canSend) return;
    const written = draft.take();
    onAnswer?.(undefined);
    field.current?.focus();
    const giveBack = () => {
      draft.giveBack(written);
      if (answered && !latest.current) onAnswer?.(answered);
    };
    const fail = (error: unknown) => {
      giveBack();
      showFailure(error, "momentsReplyFailed");
    };
    void draft.inTurn(async () => {
      try {
        const delivery = await thread.send(written, agreesToStars, () => draft.hasLeft(written), answeredId);
        if (!delivery) return giveBack();
        delivery.arrived.then(onArrived, fail);
        onSent?.();
      } catch (error) {
        fail(error);
      }
    });
  };
  return (
    <div className={styles.composer}>
      {leaving.map((words, index) => (
        <p key={index} className={classNames(text.footnote, styles.leaving)}>
          <AppIcon icon="clock" size={12} label={l10n("momentsSending")} />
          <span dir="auto" className={text.oneLine}>
            {words}
          </span>
        </p>
      ))}
      <textarea
        ref={field}
        className={classNames(text.body, styles.field)}
        rows={1}
        value={value}
        placeholder={hint}
        aria-label={hint}
        onChange={(event) => {
          draft.text = event.target.value;
        }}
        onKeyDown={(event) => {
          if (event.key !== "Enter" || event.shiftKey || event.nativeEvent.isComposing) return;
          event.preventDefault();
          send();
        }}
      />
      <IconButton
        icon="sendSolid"
        label={l10n("composerSend")}
        color={canSend ? "var(--brand)" : "var(--color-tertiary-label)"}
        disabled={!canSend}
        onTap={send}
      />
    </div>
  );
}
