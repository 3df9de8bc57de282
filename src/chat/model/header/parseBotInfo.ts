import type { botInfo, botMenuButton } from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { BotCommandOption, BotMenuInfo } from "../records/BotMenuInfo.ts";

/** The menu button and the commands of a bot. */
export function parseBotInfo(info: botInfo): { menu?: BotMenuInfo; commands: readonly BotCommandOption[] } {
  const commands = info.commands
    .map(({ command, description }) => ({ command, description }))
    .filter(({ command }) => command.trim() !== "");
  return { menu: info.menu_button && parseMenu(info.menu_button), commands };
}

/** In place of an address where the bot has only its commands. */
const ordinaryMenu = "menu://default";

function parseMenu({ text, url }: botMenuButton): BotMenuInfo | undefined {
  if (url === ordinaryMenu) return undefined;
  return { text: text || AppStrings.t("chatMenu"), url, address: url.replace(/^menu:\/\//, "") };
}
