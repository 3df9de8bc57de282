import { classNames } from "../base/classNames.ts";
import { Button } from "../components/controls/Button.tsx";
import { ButtonRow } from "../components/controls/ButtonRow.tsx";
import { FrostedSurface } from "../components/frosted/FrostedSurface.tsx";
import { showModal } from "../components/overlay/Modal.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useUnfinished } from "../navigation/useUnfinished.ts";
import text from "../theme/text.module.css";
import styles from "./showTextDialog.module.css";

/** Asks for the text that goes on a picture; undefined when the user wants none. */
export function showTextDialog(): Promise<string | undefined> {
  return showModal<string>("dialog", (close) => <TextCard onDone={close} />);
}

function TextCard({ onDone }: { onDone: (text?: string) => void }) {
  const { l10n } = useL10n();
  const { value, change, finish, leave } = useUnfinished({ initial: "", onClose: onDone });
  return (
    <div data-theme="dark">
      <FrostedSurface blur="thick" cornerRadius={28} padding="20px 20px 16px" border shadow>
        <h2 className={classNames(text.title, styles.title)}>{l10n("imageEditAddText")}</h2>
        <textarea
          autoComplete="off"
          className={classNames(text.body, styles.field)}
          // biome-ignore lint/a11y/noAutofocus: the dialog was opened to type here
          autoFocus
          dir="auto"
          rows={3}
          aria-label={l10n("imageEditCaptionInputPlaceholder")}
          placeholder={l10n("imageEditCaptionInputPlaceholder")}
          value={value}
          onChange={(event) => change(event.target.value)}
        />
        <ButtonRow className={styles.buttons}>
          <Button onTap={leave}>{l10n("countryPickerCancel")}</Button>
          <Button kind="primary" onTap={() => finish(value)}>
            {l10n("imageEditAdd")}
          </Button>
        </ButtonRow>
      </FrostedSurface>
    </div>
  );
}
