import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { sentenceParts } from "../../l10n/sentenceParts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { FrostedSurface } from "../frosted/FrostedSurface.tsx";
import { AnswerButtons, type Answers } from "./AnswerButtons.tsx";
import type { Owned } from "./Audience.ts";
import styles from "./confirmDialog.module.css";
import { showModal } from "./Modal.ts";
import { appOverlay } from "./Overlay.ts";

export interface ConfirmOptions extends Answers {
  title: string;
  message?: ReactNode;
  /** What the user wrote, if it is about that. */
  words?: string;
  /** The account that it tells of, when nobody has just asked for it: it waits until its user looks. */
  owner?: Owned;
  /** Nobody who was about to press something else spends it: it may come late, when they do other things. */
  isAboutMoney?: boolean;
}

/** Asks before acting. Closing the dialog in any other way is a no. */
export async function confirmDialog({ owner, isAboutMoney, ...options }: ConfirmOptions): Promise<boolean> {
  if (owner) await new Promise<void>((look) => appOverlay.audience.tell(look, owner));
  const answer = await showModal<boolean>(
    "dialog",
    (close) => <ConfirmCard {...options} onAnswer={close} />,
    { role: "alertdialog", isUnasked: owner !== undefined || isAboutMoney || options.asker === "program" },
  );
  return answer ?? false;
}

/** The question itself, for a view that goes on while it is asked. */
export function ConfirmCard({
  title,
  message,
  words,
  ...answers
}: ConfirmOptions & { onAnswer: (answer: boolean) => void }) {
  const { l10n } = useL10n();
  return (
    <FrostedSurface blur="thick" cornerRadius={28} padding="20px 20px 16px" border shadow>
      <h2 className={classNames(text.title, styles.title)}>{l10n(title)}</h2>
      {message && (
        <p className={classNames(text.footnote, styles.message)}>
          {typeof message === "string" ? withNames(l10n(message)) : message}
        </p>
      )}
      {words && (
        <p className={classNames(text.footnote, styles.words)} dir="auto">
          {words}
        </p>
      )}
      <div className={styles.answers}>
        <AnswerButtons {...answers} />
      </div>
    </FrostedSurface>
  );
}

/** What a name says isn't taken for the program's words. */
const withNames = (message: string) =>
  sentenceParts(message).map(({ text, isName }, index) =>
    isName ? (
      <bdi key={index} className={styles.name}>
        {text}
      </bdi>
    ) : (
      text
    ),
  );
