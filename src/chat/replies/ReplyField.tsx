import { useEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useL10n } from "../../l10n/useL10n.ts";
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
  answeredId?: number;
  /** TDLib has taken it. */
  onSent: () => void;
  /** Telegram has it, maybe long after the field is gone. */
  onArrived?: () => void;
}

/** Takes what the user answers in a thread. Refused words come back. */
export function ReplyField({ thread, draft, hint, answeredId, onSent, onArrived }: ReplyFieldProps) {
  const { l10n } = useL10n();
  const field = useRef<HTMLTextAreaElement>(null);
  const value = useSelector(draft, (model) => model.text);
  const isSending = useSelector(draft, (model) => model.isSending);
  const isLoading = useSelector(thread, (model) => model.state === "loading");
  const written = value.trim();
  const canSend = written !== "" && !isSending && !isLoading;
  useEffect(() => {
    if (answeredId !== undefined) field.current?.focus();
  }, [answeredId]);

  const send = async () => {
    if (!canSend) return;
    let isOnItsWay = false;
    const giveBack = (error: unknown) => {
      if (isOnItsWay) draft.giveBack(written);
      showFailure(error, "momentsReplyFailed");
    };
    const agrees = async (stars: number) => {
      isOnItsWay = await agreesToStars(stars);
      // From here on the chat's outbox has it.
      if (isOnItsWay) draft.text = "";
      return isOnItsWay;
    };
    await draft.whileSending(async () => {
      try {
        const delivery = await thread.send(written, agrees, answeredId);
        if (!delivery) return;
        delivery.arrived.then(onArrived, giveBack);
        onSent();
      } catch (error) {
        giveBack(error);
      }
    });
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
        placeholder={hint}
        aria-label={hint}
        onChange={(event) => {
          draft.text = event.target.value;
        }}
        onKeyDown={(event) => {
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
