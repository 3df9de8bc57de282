import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { FrostedSurface } from "../frosted/FrostedSurface.tsx";
import { AnswerButtons, type Answers } from "./AnswerButtons.tsx";
import styles from "./confirmDialog.module.css";
import { showModal } from "./Modal.ts";

export interface ConfirmOptions extends Answers {
  title: string;
  message?: string;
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

function ConfirmCard({
  title,
  message,
  ...answers
}: ConfirmOptions & { onAnswer: (answer: boolean) => void }) {
  const { l10n } = useL10n();
  return (
    <FrostedSurface blur="thick" cornerRadius={28} padding="20px 20px 16px" border shadow>
      <h2 className={classNames(text.title, styles.title)}>{l10n(title)}</h2>
      {message && <p className={classNames(text.footnote, styles.message)}>{l10n(message)}</p>}
      <div className={styles.answers}>
        <AnswerButtons {...answers} />
      </div>
    </FrostedSurface>
  );
}
