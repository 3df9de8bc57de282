import type { MouseEvent, ReactNode } from "react";
import { copyText } from "../../../components/copyText.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { copyOnTap } from "../copy/copyOnTap.ts";
import styles from "./CodeBlock.module.css";

interface CodeBlockProps {
  language?: string;
  code: string;
  children: ReactNode;
}

/** Code on lines of its own, which scroll sideways. A tap copies it. */
export function CodeBlock({ language, code, children }: CodeBlockProps) {
  const { l10n } = useL10n();
  const copy = (event: MouseEvent) => {
    event.stopPropagation();
    void copyText(code);
  };
  return (
    <div className={styles.block}>
      <div className={styles.header}>
        <span className={styles.language}>{language?.trim()}</span>
        <button type="button" className={styles.copy} aria-label={l10n("messageActionCopy")} onClick={copy}>
          <AppIcon icon="copy" size={14} />
        </button>
      </div>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the button above is for the keyboard */}
      <pre dir="ltr" className={styles.code} onClick={copyOnTap(code)}>
        {children}
      </pre>
    </div>
  );
}
