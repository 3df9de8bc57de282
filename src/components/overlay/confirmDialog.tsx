import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { Button } from "../controls/Button.tsx";
import { FrostedSurface } from "../frosted/FrostedSurface.tsx";
import styles from "./confirmDialog.module.css";
import { showModal } from "./Modal.ts";

/** All texts are keys, or texts that are shown as they are. */
export interface ConfirmOptions {
  title: string;
  message?: string;
  confirmText?: string;
  cancelText?: string;
  destructive?: boolean;
  showCancel?: boolean;
}

/** Asks before acting. Closing the dialog in any other way is a no. */
export async function confirmDialog(options: ConfirmOptions): Promise<boolean> {
  const answer = await showModal<boolean>(
    "dialog",
    (close) => <ConfirmCard {...options} onAnswer={close} />,
    { role: "alertdialog" },
  );
  return answer ?? false;
}

function ConfirmCard(props: ConfirmOptions & { onAnswer: (answer: boolean) => void }) {
  const { title, message, destructive = false, showCancel = true, onAnswer } = props;
  const { confirmText = "confirmOk", cancelText = "countryPickerCancel" } = props;
  const { l10n } = useL10n();
  return (
    <FrostedSurface blur="thick" cornerRadius={28} padding="20px 20px 16px" border shadow>
      <h2 className={classNames(text.title, styles.title)}>{l10n(title)}</h2>
      {message && <p className={classNames(text.footnote, styles.message)}>{l10n(message)}</p>}
      <div className={styles.buttons}>
        {showCancel && (
          // The harmless answer has the keyboard when the other one destroys something.
          <Button autoFocus={destructive} onTap={() => onAnswer(false)}>
            {l10n(cancelText)}
          </Button>
        )}
        <Button
          kind={destructive ? "destructive" : "primary"}
          autoFocus={!(destructive && showCancel)}
          onTap={() => onAnswer(true)}
        >
          {l10n(confirmText)}
        </Button>
      </div>
    </FrostedSurface>
  );
}
