/** The button beside the input field of a chat with a bot. */
export interface BotMenuInfo {
  readonly type: "botMenuButton" | "botMenuButtonCommands" | "botMenuButtonDefault";
  readonly text: string;
  readonly url: string;
}

export const BotMenuInfo = {
  isWebApp: (menu: BotMenuInfo): boolean => menu.type === "botMenuButton" && menu.url !== "",
};

export interface BotCommandOption {
  /** Without the slash. */
  readonly command: string;
  readonly description: string;
}
