import { useL10n } from "../../l10n/useL10n.ts";
import { Button } from "../controls/Button.tsx";
import { ButtonRow } from "../controls/ButtonRow.tsx";

/** All texts are keys, or texts that are shown as they are. */
export interface Answers {
  confirmText?: string;
  cancelText?: string;
  destructive?: boolean;
  showCancel?: boolean;
  /**
   * Whose idea the question was. What a link or a bot wants, the next Enter doesn't grant; and no key answers a
   * question that the program came up with while the user did something else.
   */
  asker?: "user" | "other" | "program";
}

/** The buttons below a question. */
export function AnswerButtons(props: Answers & { onAnswer: (answer: boolean) => void }) {
  const { destructive = false, showCancel = true, asker = "user", onAnswer } = props;
  const { confirmText = "confirmOk", cancelText = "countryPickerCancel" } = props;
  const { l10n } = useL10n();
  const isRisky = destructive || asker === "other";
  const hasKeyboard = asker !== "program";
  return (
    <ButtonRow>
      {showCancel && (
        <Button autoFocus={hasKeyboard && isRisky} onTap={() => onAnswer(false)}>
          {l10n(cancelText)}
        </Button>
      )}
      <Button
        kind={destructive ? "destructive" : "primary"}
        autoFocus={hasKeyboard && !(isRisky && showCancel)}
        onTap={() => onAnswer(true)}
      >
        {l10n(confirmText)}
      </Button>
    </ButtonRow>
  );
}
