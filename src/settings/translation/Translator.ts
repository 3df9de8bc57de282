import type { Platform } from "../../platform/Platform.ts";
import { NativeTranslationApi } from "./NativeTranslationApi.ts";
import { ThirdPartyTranslationApi } from "./ThirdPartyTranslationApi.ts";
import type { TranslationController } from "./TranslationController.ts";

/** Translates texts by the service and into the language that the user chose, for all but Telegram's own. */
export class Translator {
  constructor(
    private readonly choice: TranslationController,
    private readonly platform: Pick<Platform, "channels" | "http" | "settings">,
  ) {}

  translate(text: string): Promise<string> {
    const { provider, targetLanguageCode: target } = this.choice;
    const { channels, http, settings } = this.platform;
    if (provider === "iosSystem" || provider === "androidMlKit")
      return NativeTranslationApi.translate(channels, target, text);
    return new ThirdPartyTranslationApi(http, settings).translate(provider, target, text, this.choice);
  }
}
