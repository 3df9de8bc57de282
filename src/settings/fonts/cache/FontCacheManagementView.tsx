/*
 * Shows what the font cache holds and lets the user read it again, delete one font or delete all
 * unused ones. Figures and rows are worked out from the loaded list at each render, and a deletion
 * is followed by a reload instead of a change to that list. A single operation state serves both
 * action rows, so while one is at work or shows its result, the other is disabled too.
 */
import { useEffect, useState } from "react";
import { useLoaded } from "../../../base/useLoaded.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../../../components/labels/LoadFailure.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../../components/settings/SettingsSection.tsx";
import { sizeText } from "../../../l10n/sizeText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useThemeController } from "../../../theme/useTheme.ts";
import { ActionRow } from "../ActionRow.tsx";
import { CachedFonts } from "./CachedFonts.tsx";
import { CacheFigures } from "./CacheFigures.tsx";
import { type CachedFont, deleteFonts, readFontCache } from "./fontCache.ts";

/**
 * The first of each pair lasts as long as the work, the second until the timer ends it; undefined
 * is rest.
 */
type Operation = "refreshing" | "refreshed" | "deleting" | "deleted";

const doneShownMs = 900;

/** The fonts that were downloaded from the web catalogue, and a way to be rid of those that nothing uses. */
export function FontCacheManagementView() {
  const { t } = useL10n();
  const theme = useThemeController();
  const { value: fonts, hasFailed, error, reload } = useLoaded(() => readFontCache(theme));
  const [operation, setOperation] = useState<Operation>();
  useEffect(() => {
    // Only finished states time out. The cleanup stops the timer when the state changes or the
    // page closes, so an old one can't cut a later state short.
    if (operation !== "refreshed" && operation !== "deleted") return;
    const timer = setTimeout(() => setOperation(undefined), doneShownMs);
    return () => clearTimeout(timer);
  }, [operation]);

  // Reads the cache again even after a failure, since some of the fonts may be gone by then. A
  // rejection and a false from deleteFonts count alike as failure.
  const remove = async (unused: readonly CachedFont[]): Promise<boolean> => {
    const names = unused.map(({ name }) => name);
    const isGone = await deleteFonts(theme, names).catch(() => false);
    if (!isGone) showToast("sharedMediaCacheDeleteFailed");
    await reload();
    return isGone;
  };
  const refresh = async () => {
    setOperation("refreshing");
    await reload();
    setOperation("refreshed");
  };
  const clean = async (unused: readonly CachedFont[]) => {
    setOperation("deleting");
    // After a failure the row goes straight back to rest, as remove has already shown the toast.
    setOperation((await remove(unused)) ? "deleted" : undefined);
  };

  // A failure hides even a list from before. This return has to stay below the hooks, which React
  // needs to run in the same order at each render.
  if (hasFailed || !fonts) {
    return (
      <SettingsPage title="appearanceFontCache">
        {hasFailed ? <LoadFailure error={error} onRetry={() => void reload()} /> : <ProgressRing />}
      </SettingsPage>
    );
  }
  // With 5 fonts, 2 of them in use, 3 are unused, and the card shows 5 files, 5 - 3 = 2 in use and
  // 3 to clean.
  const unused = fonts.filter(({ isInUse }) => !isInUse);
  const count = (value: number) => t("appearanceFileCount", { value1: value });
  const totalBytes = fonts.reduce((sum, { bytes }) => sum + bytes, 0);
  return (
    <SettingsPage title="appearanceFontCache">
      <SettingsCard>
        <CacheFigures
          figures={{
            appearanceCacheFiles: count(fonts.length),
            appearanceTotalSize: sizeText(totalBytes, 2, 1),
            appearanceInUseSize: count(fonts.length - unused.length),
            appearanceCleanableSize: count(unused.length),
          }}
        />
      </SettingsCard>
      <SettingsCard>
        <ActionRow
          icon="refresh"
          title="appearanceRefreshCacheList"
          isBusy={operation === "refreshing"}
          status={operation === "refreshed" ? "appearanceCacheRefreshed" : undefined}
          chevron
          disabled={operation !== undefined}
          onTap={() => void refresh()}
        />
        <InsetDivider inset={50} />
        <ActionRow
          icon="broom"
          title="appearanceCleanUnusedFonts"
          isDestructive
          isBusy={operation === "deleting"}
          status={cleanStatus(operation, unused.length)}
          disabled={operation !== undefined || unused.length === 0}
          onTap={() => void clean(unused)}
        />
      </SettingsCard>
      <SettingsSection note="appearanceFontCacheDescription">
        <CachedFonts fonts={fonts} onDelete={(font) => void remove([font])} />
      </SettingsSection>
    </SettingsPage>
  );
}

/**
 * The order counts: after a full clean nothing unused is left either, and success has to be told
 * first. When the timer has ended that state, the same count of 0 gives the note that there is
 * nothing to clean.
 */
function cleanStatus(operation: Operation | undefined, unusedCount: number) {
  if (operation === "deleted") return "appearanceCacheCleaned";
  return unusedCount === 0 ? "appearanceNoCleanableFonts" : undefined;
}
