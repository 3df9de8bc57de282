import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { MiniAppLauncher } from "../../miniApps/MiniAppLauncher.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import type { Platform } from "../../platform/Platform.ts";
import type { ProxyConfig } from "../../tdlib/connection/ProxyConfig.ts";
import { ThemePack } from "../../theme/ThemePack.ts";
import type { OutboxOwner } from "../model/outbox/ChatOutbox.ts";
import type { WritingOwner } from "../model/writing/DraftKeeper.ts";
import { externalAddress } from "./externalAddress.ts";
import { isWantedAllTheSame } from "./isWantedAllTheSame.tsx";
import { leadsElsewhere } from "./leadsElsewhere.ts";
import { TelegramLinkOpener } from "./TelegramLinkOpener.ts";
import { normalizeTelegramLink } from "./telegramLinks.ts";

/** What links can lead to outside of conversations. */
export interface LinkServices {
  readonly platform: Pick<Platform, "openExternal" | "settings">;
  /** The account that the user sees. */
  readonly account: () => OutboxOwner & WritingOwner;
  /** Makes a shared look the user's. */
  readonly applyTheme: (pack: ThemePack) => Promise<void>;
  readonly miniApps: Pick<MiniAppLauncher, "openMainOf" | "openNamed">;
  /** Asks whether to use a proxy. */
  readonly offerProxy: (proxy: ProxyConfig) => Promise<void>;
}

/** A mini app may open links, but never those that let somebody into the account. */
export type LinkOrigin = "program" | "miniApp";

interface LinkContext {
  readonly origin?: LinkOrigin;
  /** What the user read where they tapped: it may name another address. */
  readonly words?: string;
}

/** The one way in which the program follows a link that somebody tapped in its content. */
export class LinkOpener {
  constructor(private readonly services: LinkServices) {}

  /** The link may come without a scheme. Pages that it opens appear on the given stack. */
  async open(
    navigator: Navigator,
    link: string,
    { origin = "program", words = "" }: LinkContext = {},
  ): Promise<void> {
    const { platform, account } = this.services;
    try {
      if (leadsElsewhere(link, words) && !(await isWantedAllTheSame(link))) return;
      if (await this.openTheme(link)) return;
      const telegramLink = normalizeTelegramLink(link);
      const opener = new TelegramLinkOpener(navigator, account(), this.services);
      if (telegramLink && (await opener.open(telegramLink, origin))) return;
      const address = externalAddress(telegramLink ?? link);
      if (address !== undefined) await platform.openExternal(address);
      else if (/^tg:/i.test(telegramLink ?? link)) showToast("linkHandlerUnsupportedTelegramLink");
    } catch (error) {
      showFailure(error);
    }
  }

  /** False for a link that isn't a shared look. */
  private async openTheme(link: string): Promise<boolean> {
    const pack = ThemePack.tryParseLink(link, this.services.platform.settings.productDomain);
    if (!pack) return false;
    const isWanted = await confirmDialog({
      title: "themePackApplyTitle",
      message: "themePackApplyMessage",
      confirmText: "themePackApplyConfirm",
      asker: "other",
    });
    if (!isWanted) return true;
    await this.services.applyTheme(pack);
    showToast("themePackApplied");
    return true;
  }
}
