import { useRef, useState } from "react";
import { useIsShown } from "../../../base/useIsShown.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { HttpOptions } from "../../../platform/Platform.ts";
import type { FontOption } from "./FontOption.ts";

export interface FontDownload {
  /** What is on its way. */
  readonly option?: FontOption;
  /** From 0 to 1, when it is known. */
  readonly fraction?: number;
  /** What failed last. */
  readonly failedId?: string;
  /** True when it came, the page is still shown and nothing else was begun or cancelled meanwhile. */
  readonly run: (option: FontOption, work: (options: HttpOptions) => Promise<unknown>) => Promise<boolean>;
  readonly cancel: () => void;
  /** Lets it go on, and shows it no more. */
  readonly forget: () => void;
}

/** The download that a page shows: the latest of those that it began. They go on when the page is left. */
export function useFontDownload(): FontDownload {
  const isShown = useIsShown();
  const latest = useRef<AbortController>(undefined);
  const [state, setState] = useState<Pick<FontDownload, "option" | "fraction" | "failedId">>({});
  const forget = () => {
    latest.current = undefined;
    setState({});
  };
  return {
    ...state,
    forget,
    run: async (option, work) => {
      const running = new AbortController();
      const isLatest = () => isShown.current && latest.current === running;
      latest.current = running;
      setState({ option });
      try {
        await work({
          signal: running.signal,
          onProgress: (fraction) => isLatest() && setState({ option, fraction }),
        });
        if (!isLatest()) return false;
        setState({});
        return true;
      } catch {
        if (!isLatest()) return false;
        setState({ failedId: option.id });
        const name = AppStrings.t(option.title);
        showToast(AppStrings.t("appearanceFontDownloadFailedName", { value1: name }));
        return false;
      }
    },
    cancel: () => {
      latest.current?.abort();
      forget();
    },
  };
}
