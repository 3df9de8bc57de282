import type { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { LoadFailure } from "../labels/LoadFailure.tsx";

type Loadable = Pick<KeptSettings<object>, "error" | "load" | "state">;

/** Stands for settings of `useKeptSettings` that aren't here yet, or says that they can't be had. */
export function UnknownSettings({ settings }: { settings: readonly Loadable[] }) {
  if (settings.some(({ state }) => state === "loading")) return <ProgressRing size={24} />;
  const failed = settings.find(({ state }) => state === "failed");
  if (!failed) return null;
  const reloadAll = () => {
    for (const each of settings) if (each.state === "failed") void each.load();
  };
  return <LoadFailure error={failed.error} onRetry={reloadAll} />;
}
