import { TimeoutError, withTimeout } from "../../base/timing.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { NativeChannels } from "../../platform/Platform.ts";
import { TranslationApiException } from "./TranslationApiException.ts";
import { TranslationProvider } from "./TranslationProvider.ts";

const channel = "zelk/native_translation";
const patienceMs = 60_000;

/** The translator of the machine, if it has one: nothing leaves the machine. */
export const NativeTranslationApi = {
  async translate(channels: NativeChannels, targetLanguageCode: string, text: string): Promise<string> {
    const request = { text, sourceLanguageCode: "autodetect", targetLanguageCode };
    const result = await withTimeout(channels.invoke(channel, "translate", request), patienceMs).catch(
      (error) => {
        throw error instanceof TimeoutError
          ? new TranslationApiException(AppStrings.t("translationNativeCancelledOrTimedOut"))
          : new TranslationApiException((error as Error).message);
      },
    );
    if (typeof result === "string" && result !== "") return result;
    throw new TranslationApiException(AppStrings.t("translationNativeNoResult"));
  },

  /** In the order in which they are offered. */
  async availableProviders(channels: NativeChannels): Promise<readonly TranslationProvider[]> {
    const keys = await channels.invoke(channel, "capabilities").catch(() => []);
    if (!Array.isArray(keys)) return [];
    return TranslationProvider.values.filter((name) => keys.includes(TranslationProvider.storageKey(name)));
  },
};
