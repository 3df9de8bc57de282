import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { Button } from "../../components/controls/Button.tsx";
import { ButtonRow } from "../../components/controls/ButtonRow.tsx";
import { TextField } from "../../components/controls/TextField.tsx";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { showModal } from "../../components/overlay/Modal.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useDialogAction } from "../../components/overlay/useDialogAction.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./showNewFolder.module.css";

/** Telegram takes no longer names. */
const maxLength = 12;

/** Asks for a folder's name, and stays with it until the folder is there or the user gives up. */
export async function showNewFolder(create: (name: string) => Promise<void>): Promise<void> {
  await showModal<void>("dialog", (close) => <NewFolder create={create} onClose={close} />, {
    label: AppStrings.t("chatInfoCreateFolderTitle"),
  });
}

function NewFolder({ create, onClose }: { create: (name: string) => Promise<void>; onClose: () => void }) {
  const { l10n } = useL10n();
  const [typed, setTyped] = useState("");
  const name = typed.trim();
  const { isBusy, run } = useDialogAction<void>(async () => {
    if (name === "") return false;
    try {
      await create(name);
      return true;
    } catch (error) {
      showFailure(error, "chatInfoCreateFolderFailed");
      return false;
    }
  }, onClose);
  return (
    <FrostedSurface blur="thick" cornerRadius={28} padding="20px 20px 16px" border shadow>
      <h2 className={classNames(text.title, styles.title)}>{l10n("chatInfoCreateFolderTitle")}</h2>
      <TextField
        className={styles.field}
        value={typed}
        onChange={setTyped}
        placeholder="chatInfoFolderNameLabel"
        maxLength={maxLength}
        enterKeyHint="done"
        autoFocus
        onSubmit={() => run()}
      />
      <ButtonRow className={styles.buttons}>
        <Button onTap={onClose}>{l10n("countryPickerCancel")}</Button>
        <Button kind="primary" busy={isBusy} disabled={name === ""} onTap={() => run()}>
          {l10n("chatInfoCreate")}
        </Button>
      </ButtonRow>
    </FrostedSurface>
  );
}
