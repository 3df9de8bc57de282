import type { ComponentProps, ReactNode } from "react";
import { useL10n } from "../../l10n/useL10n.ts";
import { Button } from "../controls/Button.tsx";
import { TextField } from "../controls/TextField.tsx";
import styles from "./SettingsActionField.module.css";

interface SettingsActionFieldProps extends Omit<ComponentProps<typeof TextField>, "onSubmit"> {
  leading?: ReactNode;
  /** What the button beside the field and the Enter key do; key or text. */
  action: string;
  onAction: () => void;
  isBusy?: boolean;
}

/** A row of a settings card in which something is typed and handed in. */
export function SettingsActionField(props: SettingsActionFieldProps) {
  const { leading, action, onAction, isBusy = false, ...field } = props;
  const { l10n } = useL10n();
  return (
    // The field is a form of its own: what stands below it has nothing to do with it.
    <div className={styles.row} data-fields>
      {leading}
      <TextField
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        enterKeyHint="done"
        {...field}
        className={styles.field}
        onSubmit={isBusy ? undefined : onAction}
      />
      <Button kind="primary" className={styles.action} busy={isBusy} onTap={onAction}>
        {l10n(action)}
      </Button>
    </div>
  );
}
