import { useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { Button } from "../../../components/controls/Button.tsx";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { showModal } from "../../../components/overlay/Modal.ts";
import { useDialogAction } from "../../../components/overlay/useDialogAction.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import styles from "./askDeleteOptions.module.css";
import type { Deletion } from "./planDeletion.ts";

export interface MessageDeleteOptions {
  readonly deleteMessage: boolean;
  /** Not only for the user. */
  readonly forEveryone: boolean;
  readonly reportSpam: boolean;
  readonly blockSender: boolean;
  readonly deleteAllFromSender: boolean;
}

type Option = keyof MessageDeleteOptions;

interface DeleteQuestion {
  readonly deletion: Deletion;
  /** The messages were picked out one by one: there is nothing else to do with them here. */
  readonly isSelection?: boolean;
  readonly allowReport?: boolean;
  readonly allowBlock?: boolean;
  readonly allowDeleteAllFromSender?: boolean;
  /** May be empty. */
  readonly senderName?: string;
  /** False when it didn't work: the question stays, with what was chosen. */
  readonly perform: (options: MessageDeleteOptions) => Promise<boolean>;
}

/** Asks what is to happen with messages and their sender, and does it. */
export async function askDeleteOptions(question: DeleteQuestion): Promise<void> {
  await showModal("free", (close) => <MessageDeleteOptionsDialog {...question} onClose={close} />, {
    role: "alertdialog",
  });
}

const labels: Record<Option, TextKey> = {
  deleteMessage: "chatDeleteOptionDeleteMessage",
  forEveryone: "chatDeleteForEveryone",
  reportSpam: "chatDeleteOptionReportSpam",
  blockSender: "chatDeleteOptionBlockSender",
  deleteAllFromSender: "chatDeleteOptionDeleteAllFromSender",
};

/** In the order in which they are shown. */
function optionsOf(question: DeleteQuestion): readonly Option[] {
  const { deletion, isSelection, allowReport, allowBlock, allowDeleteAllFromSender } = question;
  const offered: Partial<Record<Option, boolean>> = {
    deleteMessage: !isSelection && deletion.messageIds.length > 0,
    forEveryone: deletion.audience === "choice",
    reportSpam: allowReport,
    blockSender: allowBlock,
    deleteAllFromSender: allowDeleteAllFromSender,
  };
  return (Object.keys(labels) as Option[]).filter((option) => offered[option]);
}

function MessageDeleteOptionsDialog(props: DeleteQuestion & { onClose: () => void }) {
  const { deletion, isSelection, allowReport, senderName, perform, onClose } = props;
  const { isBusy, run } = useDialogAction(perform, onClose);
  const { l10n, t } = useL10n();
  const count = deletion.messageIds.length;
  const [options, setOptions] = useState<MessageDeleteOptions>({
    deleteMessage: count > 0,
    // What is still being sent has nobody to be deleted for, and may get there before the answer.
    forEveryone: deletion.audience !== "self",
    reportSpam: false,
    blockSender: false,
    deleteAllFromSender: false,
  });
  const { forEveryone: _, ...deeds } = options;
  const howMany = t("chatDeleteSelectedMessagesConfirmation", { value1: count });
  const sender = senderName || l10n("topicChatUsers");
  const titleOf = () => {
    if (isSelection) return l10n("chatDeleteMessagesQuestion");
    if (count === 0) return sender;
    return count > 1 ? howMany : l10n("chatDeleteSingleMessageQuestion");
  };
  const labelOf = (option: Option) =>
    option === "deleteMessage" && count > 1
      ? t("chatDeleteOptionDeleteMessages", { value1: count })
      : t(labels[option], { value1: sender });
  return (
    <div className={styles.layer}>
      <div className={styles.scrim} />
      <FrostedSurface blur="thick" cornerRadius={28} border shadow className={styles.card}>
        <h2 className={styles.title}>{titleOf()}</h2>
        {isSelection && <p className={styles.text}>{howMany}</p>}
        {optionsOf(props).map((option) => (
          <Pressable
            key={option}
            role="checkbox"
            aria-checked={options[option]}
            className={styles.row}
            disabled={option === "forEveryone" && !options.deleteMessage}
            onTap={() => setOptions({ ...options, [option]: !options[option] })}
          >
            <span className={classNames(styles.box, options[option] && styles.checked)}>
              {options[option] && <AppIcon icon="check" size={16} />}
            </span>
            <span>{labelOf(option)}</span>
          </Pressable>
        ))}
        {allowReport && options.blockSender && !options.reportSpam && (
          <p className={styles.text}>{l10n("chatBlockingReports")}</p>
        )}
        {count > 0 && deletion.audience && deletion.audience !== "choice" && (
          <p className={styles.text}>
            {l10n(deletion.audience === "everyone" ? "chatDeletesForEveryone" : "chatDeletesForYou")}
          </p>
        )}
        <div className={styles.buttons}>
          <Button onTap={() => onClose()}>{l10n("countryPickerCancel")}</Button>
          <Button
            className={styles.delete}
            busy={isBusy}
            disabled={!Object.values(deeds).includes(true)}
            onTap={() => run(options)}
          >
            {l10n(count === 0 ? "confirmOk" : "chatDelete")}
          </Button>
        </div>
      </FrostedSurface>
    </div>
  );
}
