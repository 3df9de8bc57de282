import type { NativeChannels } from "../../../protocol/NativeChannels.ts";
import { emptyList } from "../../base/emptyList.ts";
import { TimeoutError, withTimeout } from "../../base/timing.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { TranslationApiException } from "./TranslationApiException.ts";
import { TranslationProvider } from "./TranslationProvider.ts";

const patienceMs = 60_000;

/** The translator of the machine, if it has one: nothing leaves the machine. */
export const NativeTranslationApi = {
  async translate(channels: NativeChannels, targetLanguageCode: string, text: string): Promise<string> {
    const request = { text, sourceLanguageCode: "autodetect", targetLanguageCode };
    const translating = channels["zelk/native_translation"].translate(request);
    const result = await withTimeout(translating, patienceMs).catch((error) => {
      throw error instanceof TimeoutError
        ? new TranslationApiException(AppStrings.t("translationNativeCancelledOrTimedOut"))
        : new TranslationApiException((error as Error).message);
    });
    if (result) return result;
    throw new TranslationApiException(AppStrings.t("translationNativeNoResult"));
  },

  /** In the order in which they are offered. */
  async availableProviders(channels: NativeChannels): Promise<readonly TranslationProvider[]> {
    const keys = await channels["zelk/native_translation"]
      .capabilities()
      .catch((): readonly string[] => emptyList);
    return TranslationProvider.values.filter((name) => keys.includes(TranslationProvider.storageKey(name)));
  },
};
