import { classNames } from "../../base/classNames.ts";
import { Button } from "../../components/controls/Button.tsx";
import { goOnWithEnter } from "../../components/controls/goOnWithEnter.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import text from "../../theme/text.module.css";
import styles from "./showSessionImportSheet.module.css";

/** Asks for a session string, beginning with what was typed before; undefined when the user gives up. */
export function showSessionImportSheet(typed = ""): Promise<string | undefined> {
  return showAdaptiveSheet<string>((close) => <SessionImportSheet typed={typed} onDone={close} />, {
    isTall: true,
    isDraggable: false,
  });
}

interface SessionImportSheetProps {
  typed: string;
  onDone: (sessionString?: string) => void;
}

function SessionImportSheet({ typed, onDone }: SessionImportSheetProps) {
  const { l10n } = useL10n();
  const {
    value: session,
    change: setSession,
    leave,
  } = useUnfinished({ initial: typed, onClose: () => onDone() });
  const submit = () => {
    if (session.trim() !== "") onDone(session.trim());
  };
  const paste = async () => {
    try {
      const pasted = (await navigator.clipboard.readText()).trim();
      if (pasted !== "") setSession(pasted);
    } catch (error) {
      // Reading the clipboard can be forbidden; the field still takes a paste by hand.
      showFailure(error);
    }
  };
  return (
    <div className={styles.sheet}>
      <div className={styles.header}>
        <h2 className={classNames(styles.title, text.title)}>{l10n("accountBackupLoadPyrogramTitle")}</h2>
        <IconButton icon="close" label={l10n("commonClose")} size={20} onTap={leave} />
      </div>
      <p className={classNames(styles.message, text.callout)}>{l10n("accountBackupLoadPyrogramMessage")}</p>
      <textarea
        className={classNames(styles.field, text.body)}
        // biome-ignore lint/a11y/noAutofocus: the sheet was opened to type here
        autoFocus
        autoComplete="off"
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        enterKeyHint="done"
        aria-label={l10n("accountBackupLoadPyrogramPlaceholder")}
        placeholder={l10n("accountBackupLoadPyrogramPlaceholder")}
        value={session}
        onChange={(event) => setSession(event.target.value)}
        onKeyDown={(event) => goOnWithEnter(event, submit)}
      />
      <div className={styles.buttons}>
        <Button className={classNames(styles.button, styles.paste)} onTap={() => void paste()}>
          <AppIcon icon="paste" size={18} />
          {l10n("accountBackupLoadPyrogramPaste")}
        </Button>
        <Button kind="primary" className={styles.button} onTap={submit}>
          {l10n("accountBackupLoadPyrogramConfirm")}
        </Button>
      </div>
    </div>
  );
}
