import { type ComponentProps, useState } from "react";
import { TextField } from "../../../components/controls/TextField.tsx";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { AppIcon, type AppIconName } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import styles from "./InputField.module.css";

interface InputFieldProps
  extends Pick<ComponentProps<typeof TextField>, "inputMode" | "type" | "autoComplete" | "autoFocus"> {
  icon: AppIconName;
  /** Key or text. */
  hint: string;
  value: string;
  onChange: (value: string) => void;
  /** Hides what is typed until the eye is tapped. */
  isSecret?: boolean;
}

export function InputField({ icon, hint, isSecret = false, type = "text", ...rest }: InputFieldProps) {
  const { l10n } = useL10n();
  const [isHidden, setHidden] = useState(isSecret);
  return (
    <FrostedSurface cornerRadius={24} border className={styles.field}>
      <AppIcon icon={icon} size={20} color="var(--brand)" />
      <TextField
        {...rest}
        className={styles.text}
        type={isHidden ? "password" : type}
        placeholder={hint}
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
      />
      {isSecret && (
        <Pressable
          className={styles.reveal}
          label={l10n("loginShowPassword")}
          aria-pressed={!isHidden}
          onTap={() => setHidden(!isHidden)}
        >
          <AppIcon icon={isHidden ? "eyeOff" : "eye"} size={20} />
        </Pressable>
      )}
    </FrostedSurface>
  );
}
