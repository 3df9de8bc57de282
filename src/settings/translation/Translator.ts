/*
 * Sends a text to the platform's own translator or to a web service, as the controller says at
 * that moment. Provider and target are read anew at each call, so a changed setting holds from the
 * next text on.
 */
import type { Platform } from "../../platform/Platform.ts";
import { NativeTranslationApi } from "./NativeTranslationApi.ts";
import { ThirdPartyTranslationApi } from "./ThirdPartyTranslationApi.ts";
import type { TranslationController } from "./TranslationController.ts";

/** Translates texts by the service and into the language that the user chose, for all but Telegram's own. */
export class Translator {
  private readonly services: ThirdPartyTranslationApi;

  constructor(
    private readonly choice: TranslationController,
    private readonly platform: Pick<Platform, "channels" | "http" | "settings">,
  ) {
    this.services = new ThirdPartyTranslationApi(platform.http, platform.settings);
  }

  translate(text: string): Promise<string> {
    const { provider, targetLanguageCode: target } = this.choice;
    // These two need the platform's channels; the check also narrows the provider for the call
    // below.
    if (provider === "iosSystem" || provider === "androidMlKit")
      return NativeTranslationApi.translate(this.platform.channels, target, text);
    return this.services.translate(provider, target, text, this.choice);
  }
}
