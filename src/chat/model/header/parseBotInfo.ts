import { AppStrings } from "../../../l10n/AppStrings.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { BotCommandOption, BotMenuInfo } from "../records/BotMenuInfo.ts";

/** Reads the menu button and the commands out of a TDLib `botInfo`. */
export function parseBotInfo(info: TdObject): { menu?: BotMenuInfo; commands: readonly BotCommandOption[] } {
  const commands = (TdJson.objects(info, "commands") ?? [])
    .map((entry) => ({
      command: TdJson.str(entry, "command") ?? "",
      description: TdJson.str(entry, "description") ?? "",
    }))
    .filter(({ command }) => command.trim() !== "");
  return { menu: parseMenu(TdJson.obj(info, "menu_button")), commands };
}

function parseMenu(button: TdObject | undefined): BotMenuInfo | undefined {
  const type = button?.["@type"];
  if (type === "botMenuButtonCommands" || type === "botMenuButtonDefault") return { type, text: "", url: "" };
  if (type !== "botMenuButton") return undefined;
  return {
    type,
    text: TdJson.str(button!, "text") || AppStrings.t("chatMenu"),
    url: TdJson.str(button!, "url") ?? "",
  };
}
