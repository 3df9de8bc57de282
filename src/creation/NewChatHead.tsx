import type { ReactNode } from "react";
import { TextField } from "../components/controls/TextField.tsx";
import { AppIcon } from "../components/icons/AppIcon.tsx";
import { Pressable } from "../components/pressable/Pressable.tsx";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { fileAddress } from "../platform/fileAddress.ts";
import styles from "./creation.module.css";
import type { NewChat } from "./NewChat.ts";

/** TDLib cuts off the rest without a word. */
const longestTitle = 128;

interface NewChatHeadProps {
  form: NewChat["form"];
  hint: TextKey;
  disabled: boolean;
  onChange: (title: string) => void;
  onPickPhoto: () => Promise<void>;
  /** The Enter key, where the name is all there is to write. */
  onSubmit?: () => Promise<void>;
  /** Below the name. */
  children?: ReactNode;
}

/** The photo and the name of a group or channel that doesn't exist yet. */
export function NewChatHead(props: NewChatHeadProps) {
  const { form, hint, disabled, onChange, onPickPhoto, onSubmit, children } = props;
  const { l10n } = useL10n();
  return (
    <div className={styles.head}>
      <Pressable
        className={styles.photo}
        label={l10n("privacyProfilePhoto")}
        disabled={disabled}
        onTap={() => void onPickPhoto()}
      >
        {form.photo ? <img src={fileAddress(form.photo)} alt="" /> : <AppIcon icon="cameraSolid" size={26} />}
      </Pressable>
      <div className={styles.fields}>
        <TextField
          autoFocus
          className={styles.name}
          value={form.title}
          placeholder={hint}
          maxLength={longestTitle}
          readOnly={disabled}
          onChange={onChange}
          onSubmit={onSubmit && (() => void onSubmit())}
        />
        {children}
      </div>
    </div>
  );
}
