/*
 * Draws the state of the font download hook as a floating pill with a progress ring, the font's
 * name and a button that cancels. It keeps no state of its own.
 */
import { classNames } from "../../../base/classNames.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { FrostedPill } from "../../../components/frosted/FrostedPill.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import styles from "./DownloadPill.module.css";
import type { FontDownload } from "./useFontDownload.ts";

/** How far the download is, wherever its row was scrolled to, and the way to give it up. */
export function DownloadPill({ download }: { download: FontDownload }) {
  const { l10n } = useL10n();
  const { option, fraction, cancel } = download;
  // The hook clears the option on success, failure, cancel and forget, so the pill goes away by
  // itself in each case.
  if (!option) return null;
  // The title may be a key or plain text, so it goes through l10n either way.
  const name = l10n(option.title);
  return (
    <FrostedPill className={classNames(styles.pill, text.callout)}>
      <ProgressRing fraction={fraction} label={name} trackColor="var(--color-separator)" />
      <span className={text.oneLine}>{name}</span>
      <IconButton icon="close" label={l10n("downloadManagerCancel")} size={16} target={32} onTap={cancel} />
    </FrostedPill>
  );
}
