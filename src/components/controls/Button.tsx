import { classNames } from "../../base/classNames.ts";
import text from "../../theme/text.module.css";
import { Pressable, type PressableProps } from "../pressable/Pressable.tsx";
import styles from "./Button.module.css";
import { ProgressRing } from "./ProgressRing.tsx";

interface ButtonProps extends PressableProps {
  kind?: "plain" | "primary" | "destructive";
  /** Shows that its work is under way, and takes no taps meanwhile. */
  busy?: boolean;
}

/** A filled button, as wide as it is allowed to be. */
export function Button({ kind = "plain", busy = false, children, className, onTap, ...rest }: ButtonProps) {
  const kindClass = kind === "plain" ? undefined : styles[kind];
  return (
    <Pressable
      {...rest}
      className={classNames(styles.button, kindClass, text.body, className)}
      aria-busy={busy || undefined}
      onTap={busy ? undefined : onTap}
    >
      {busy ? (
        <>
          <span className={styles.ring}>
            <ProgressRing color="currentColor" />
          </span>
          <span className={styles.covered}>{children}</span>
        </>
      ) : (
        children
      )}
    </Pressable>
  );
}
