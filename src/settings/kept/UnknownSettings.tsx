import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { refusalText } from "../../l10n/refusalText.ts";
import type { KeptSettings } from "./KeptSettings.ts";

/** Stands for settings of `useKeptSettings` that aren't here yet, or says that they can't be had. */
export function UnknownSettings<T extends object>({ settings }: { settings: readonly KeptSettings<T>[] }) {
  if (settings.some(({ state }) => state === "loading")) return <ProgressRing size={24} />;
  const failed = settings.find(({ state }) => state === "failed");
  if (!failed) return null;
  const reloadAll = () => {
    for (const each of settings) void each.reload();
  };
  return <LoadFailure reason={refusalText(failed.error)} onRetry={reloadAll} />;
}
