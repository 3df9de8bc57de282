import { reportError } from "../../base/reportError.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { platform } from "../../platform/Platform.ts";
import { TdClient } from "../../tdlib/TdClient.ts";
import { externalAddress } from "./externalAddress.ts";
import { TelegramLinkOpener } from "./TelegramLinkOpener.ts";
import { normalizeTelegramLink } from "./telegramLinks.ts";
import { openThemeLink } from "./themeLinks.ts";

/**
 * The one way in which the program follows a link that somebody tapped in its content. The text may come
 * without a scheme. Pages that it opens appear on the given stack.
 */
export async function openLink(navigator: Navigator, link: string): Promise<void> {
  try {
    if (await openThemeLink(link)) return;
    const telegramLink = normalizeTelegramLink(link);
    if (telegramLink && (await new TelegramLinkOpener(navigator, TdClient.shared).open(telegramLink))) return;
    const address = externalAddress(telegramLink ?? link);
    if (address !== undefined) await platform().openExternal(address);
  } catch (error) {
    reportError(error);
  }
}
