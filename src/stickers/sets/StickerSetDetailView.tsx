/*
 * Shows a sticker set as a card with its first sticker, title and count, above a grid of all its
 * stickers. The set comes from useStickerSet, and InstallButton adds or removes it through TDLib,
 * then calls the same hook's reload, so that the label and kind of the button follow what Telegram
 * answers and not what was tapped.
 */
import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { Button } from "../../components/controls/Button.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { useToggle } from "../../components/pressable/useToggle.ts";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import text from "../../theme/text.module.css";
import { StickerPreview } from "./StickerPreview.tsx";
import styles from "./sets.module.css";
import { useStickerSet } from "./useStickerSet.ts";

/** All stickers of one set, which the user can add or remove. */
export function StickerSetDetailView({ setId }: { setId: bigint }) {
  const { t } = useL10n();
  // A set at hand stays on screen whatever the other flags say: the ring needs both no set and a
  // running load. A failure is held back while a new attempt runs, so a retry shows progress
  // instead of the old error.
  const { value: set, isLoading, hasFailed, error, reload } = useStickerSet(setId);
  return (
    <SettingsPage title="stickerSetDetailTitle">
      {set && (
        <>
          <SettingsCard>
            <div className={styles.card}>
              <span className={styles.cover}>
                {set.stickers[0] && <StickerPreview sticker={set.stickers[0]} radius={8} />}
              </span>
              <div className={text.lines}>
                <h2 dir="auto" className={classNames(text.bodyLarge, text.twoLines, styles.title)}>
                  {set.title}
                </h2>
                <span className={classNames(text.footnote, styles.count)}>
                  {t("stickerSetDetailStickerCount", { value1: set.stickers.length })}
                </span>
              </div>
              <InstallButton setId={setId} isInstalled={set.isInstalled} onChange={reload} />
            </div>
          </SettingsCard>
          <SettingsCard>
            <ul className={styles.grid}>
              {set.stickers.map((sticker) => (
                <li key={sticker.fileId} className={styles.cell} aria-label={sticker.emoji}>
                  <StickerPreview sticker={sticker} radius={6} />
                </li>
              ))}
            </ul>
          </SettingsCard>
        </>
      )}
      {!set && isLoading && <ProgressRing size={28} />}
      {hasFailed && !isLoading && <LoadFailure error={error} onRetry={() => void reload()} />}
    </SettingsPage>
  );
}

interface InstallButtonProps {
  setId: bigint;
  isInstalled: boolean;
  /**
   * Fetches the set anew; the button stays busy until the promise settles.
   */
  onChange: () => Promise<void>;
}

function InstallButton({ setId, isInstalled, onChange }: InstallButtonProps) {
  const { l10n } = useL10n();
  const { td } = useAccount();
  const [isBusy, setIsBusy] = useState(false);
  // Takes the state that is wanted, not the present one: true installs the set, false removes it.
  const change = async (is_installed: boolean) => {
    setIsBusy(true);
    try {
      // With is_archived false as well, a removed set doesn't end up among the archived ones.
      await td.query({ "@type": "changeStickerSet", set_id: setId, is_installed, is_archived: false });
      // Awaited before the toast, so that success is announced after the reload has ended.
      await onChange();
      showToast(is_installed ? "stickerSetDetailAddSuccess" : "stickerSetDetailRemoved");
    } catch (error) {
      showFailure(error, "stickerSetDetailActionFailed");
    }
    // Reached after success and failure alike, since the catch above swallows the error; otherwise
    // a refusal would leave the button busy.
    setIsBusy(false);
  };
  const toggle = useToggle(isInstalled, (wanted) => void change(wanted));
  return (
    <Button
      className={styles.install}
      kind={isInstalled ? "plain" : "primary"}
      busy={isBusy}
      data-deed={isInstalled ? "remove" : "add"}
      onTap={toggle}
    >
      {l10n(isInstalled ? "chatInfoRemove" : "imageEditAdd")}
    </Button>
  );
}
