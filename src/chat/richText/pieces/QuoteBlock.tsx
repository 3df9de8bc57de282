import { type MouseEvent, type ReactNode, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import text from "../../../theme/text.module.css";
import { isSelectingText } from "../copy/copyOnTap.ts";
import { formatMark } from "../copy/formatMark.ts";
import styles from "./QuoteBlock.module.css";

/** A quoted part of a text; a long one can fold itself to its first lines. */
export function QuoteBlock({ quote, children }: { quote: MessageTextEntity; children: ReactNode }) {
  return (
    <blockquote
      dir="auto"
      data-format={formatMark([quote])}
      className={classNames(text.toRead, styles.quote)}
    >
      {MessageTextEntity.isExpandableBlockQuote(quote) ? <Folding>{children}</Folding> : children}
    </blockquote>
  );
}

function Folding({ children }: { children: ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  const { l10n } = useL10n();
  const toggle = (event: MouseEvent) => {
    event.stopPropagation();
    setOpen(!isOpen);
  };
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the button below is for the keyboard */}
      <div
        className={classNames(styles.whole, !isOpen && styles.folded)}
        onClick={(event) => !isSelectingText(event.currentTarget) && toggle(event)}
      >
        <div className={styles.words}>{children}</div>
      </div>
      <button type="button" aria-expanded={isOpen} className={styles.label} onClick={toggle}>
        {l10n(isOpen ? "messageBubbleCollapse" : "messageBubbleExpandQuote")}
      </button>
    </>
  );
}
