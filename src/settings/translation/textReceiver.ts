/*
 * Turns the chosen provider into the name shown to the user, with the host of its address where
 * there is one; the settings page puts it into its note.
 */
import type { BuildSettings } from "../../platform/Platform.ts";
import type { TranslationController } from "./TranslationController.ts";

/** Who is told the texts that are translated; undefined when they don't leave the machine. */
export function textReceiver(
  { provider, lingvaEndpoint, libreTranslateEndpoint }: TranslationController,
  settings: Pick<BuildSettings, "lingvaUrl" | "myMemoryUrl">,
): string | undefined {
  // An address that doesn't parse, or parses without a host as "localhost" with a port does, is
  // shown as it was typed.
  const hostOf = (address: string) => URL.parse(address)?.host || address;
  switch (provider) {
    case "tdlib":
      return "Telegram";
    case "myMemory":
      return `MyMemory (${hostOf(settings.myMemoryUrl)})`;
    case "lingva":
      return `Lingva (${hostOf(lingvaEndpoint || settings.lingvaUrl)})`;
    case "libreTranslate":
      return libreTranslateEndpoint.trim() === ""
        ? "LibreTranslate"
        : `LibreTranslate (${hostOf(libreTranslateEndpoint)})`;
    // The on-device services, iosSystem and androidMlKit, end here.
    default:
      return undefined;
  }
}
