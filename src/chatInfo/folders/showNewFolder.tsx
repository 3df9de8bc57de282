import { classNames } from "../../base/classNames.ts";
import { Button } from "../../components/controls/Button.tsx";
import { ButtonRow } from "../../components/controls/ButtonRow.tsx";
import { TextField } from "../../components/controls/TextField.tsx";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { showModal } from "../../components/overlay/Modal.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { unlessRefused } from "../../components/overlay/unlessRefused.ts";
import { useDialogAction } from "../../components/overlay/useDialogAction.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import text from "../../theme/text.module.css";
import type { ChatFolderMembership } from "./ChatFolderMembership.ts";
import styles from "./showNewFolder.module.css";

/** Telegram takes no longer names. */
const maxLength = 12;

type Membership = Pick<ChatFolderMembership, "create" | "unfinishedName">;

/** Asks for the name of a new folder with the chat in it. */
export async function showNewFolder(membership: Membership): Promise<void> {
  await showModal<void>("dialog", (close) => <NewFolder membership={membership} onClose={close} />, {
    label: AppStrings.t("chatInfoCreateFolderTitle"),
  });
}

function NewFolder({ membership, onClose }: { membership: Membership; onClose: () => void }) {
  const { l10n } = useL10n();
  const { isBusy, run } = useDialogAction<string>(async (name) => {
    if (name === "") return false;
    return unlessRefused(membership.create(name), (error) =>
      showFailure(error, "chatInfoCreateFolderFailed"),
    );
  }, onClose);
  const { value, change, leave } = useUnfinished({
    initial: "",
    kept: membership.unfinishedName,
    isBusy,
    onClose,
  });
  const name = value.trim();
  return (
    <FrostedSurface blur="thick" cornerRadius={28} padding="20px 20px 16px" border shadow>
      <h2 className={classNames(text.title, styles.title)}>{l10n("chatInfoCreateFolderTitle")}</h2>
      <TextField
        className={styles.field}
        value={value}
        onChange={change}
        placeholder="chatInfoFolderNameLabel"
        maxLength={maxLength}
        enterKeyHint="done"
        autoFocus
        onSubmit={() => run(name)}
      />
      <ButtonRow className={styles.buttons}>
        <Button onTap={leave}>{l10n("countryPickerCancel")}</Button>
        <Button kind="primary" busy={isBusy} disabled={name === ""} onTap={() => run(name)}>
          {l10n("chatInfoCreate")}
        </Button>
      </ButtonRow>
    </FrostedSurface>
  );
}
