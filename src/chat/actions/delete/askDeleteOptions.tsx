import { useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { Button } from "../../../components/controls/Button.tsx";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { showModal } from "../../../components/overlay/Modal.ts";
import { useDialogAction } from "../../../components/overlay/useDialogAction.ts";
import { EscDismissible } from "../../../components/pressable/EscDismissible.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import styles from "./askDeleteOptions.module.css";

export interface MessageDeleteOptions {
  readonly deleteMessage: boolean;
  readonly reportSpam: boolean;
  readonly blockSender: boolean;
  readonly deleteAllFromSender: boolean;
}

interface DeleteQuestion {
  readonly allowReportAndBlock: boolean;
  readonly allowDeleteAllFromSender: boolean;
  /** May be empty. */
  readonly senderName: string;
  /** False when it didn't work: the question stays, with what was chosen. */
  readonly perform: (options: MessageDeleteOptions) => Promise<boolean>;
}

/** Asks what is to happen with a message and its sender, and does it. */
export async function askDeleteOptions(question: DeleteQuestion): Promise<void> {
  await showModal("free", (close) => <MessageDeleteOptionsDialog {...question} onClose={close} />, {
    role: "alertdialog",
  });
}

const labels: Record<keyof MessageDeleteOptions, TextKey> = {
  deleteMessage: "chatDeleteOptionDeleteMessage",
  reportSpam: "chatDeleteOptionReportSpam",
  blockSender: "chatDeleteOptionBlockSender",
  deleteAllFromSender: "chatDeleteOptionDeleteAllFromSender",
};

function MessageDeleteOptionsDialog(props: DeleteQuestion & { onClose: () => void }) {
  const { allowReportAndBlock, allowDeleteAllFromSender, senderName, perform, onClose } = props;
  const { isBusy, run } = useDialogAction(perform, onClose);
  const { l10n, t } = useL10n();
  const [options, setOptions] = useState<MessageDeleteOptions>({
    deleteMessage: true,
    reportSpam: false,
    blockSender: false,
    deleteAllFromSender: false,
  });
  const offered = (Object.keys(labels) as (keyof MessageDeleteOptions)[]).filter((option) => {
    if (option === "deleteMessage") return true;
    return allowReportAndBlock && (option !== "deleteAllFromSender" || allowDeleteAllFromSender);
  });
  return (
    <EscDismissible className={styles.layer} onDismiss={() => onClose()}>
      <div className={styles.scrim} />
      <FrostedSurface blur="thick" cornerRadius={28} border shadow className={styles.card}>
        <h2 className={styles.title}>{l10n("chatDeleteSingleMessageQuestion")}</h2>
        {offered.map((option) => (
          <Pressable
            key={option}
            role="checkbox"
            aria-checked={options[option]}
            className={styles.row}
            onTap={() => setOptions({ ...options, [option]: !options[option] })}
          >
            <span className={classNames(styles.box, options[option] && styles.checked)}>
              <AppIcon icon="check" size={16} />
            </span>
            <span>{t(labels[option], { value1: senderName || l10n("topicChatUsers") })}</span>
          </Pressable>
        ))}
        <div className={styles.buttons}>
          <Button onTap={() => onClose()}>{l10n("countryPickerCancel")}</Button>
          <Button
            className={styles.delete}
            busy={isBusy}
            disabled={!Object.values(options).includes(true)}
            onTap={() => run(options)}
          >
            {l10n("chatDelete")}
          </Button>
        </div>
      </FrostedSurface>
    </EscDismissible>
  );
}
