import { useEffect, useState } from "react";
import { classNames } from "../base/classNames.ts";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { NavHeader } from "../components/NavHeader.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import type { Pages } from "../navigation/Pages.ts";
import text from "../theme/text.module.css";
import { useTheme } from "../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../theme/wallpaper/ChatWallpaperLayer.tsx";
import styles from "./LegalDocumentView.module.css";
import { legalDocuments } from "./legalDocuments.ts";

/** One legal document, as it is written. */
export function LegalDocumentView({ document: name }: Pages["legalDocument"]["input"]) {
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const { l10n, localizations } = useL10n();
  const { localeKey } = localizations;
  const [content, setContent] = useState<{ text?: string; error?: string }>({});
  useEffect(() => {
    legalDocuments[name].load(localeKey).then(
      (loaded) => setContent({ text: loaded }),
      () => setContent({ error: "pageFailed" }),
    );
  }, [name, localeKey]);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <NavHeader title={legalDocuments[name].titleKey} />
      {content.text === undefined ? (
        <div className={classNames(styles.middle, text.footnote)}>
          {content.error ? l10n(content.error) : <ProgressRing size={28} />}
        </div>
      ) : (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        <div className={styles.scroller} tabIndex={0}>
          <div className={styles.text}>{content.text}</div>
        </div>
      )}
    </ChatWallpaperLayer>
  );
}
