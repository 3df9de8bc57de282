/** The button beside the input field of a chat with a bot. */
export interface BotMenuInfo {
  readonly text: string;
  readonly url: string;
}

export const BotMenuInfo = {
  isWebApp: (menu: BotMenuInfo): boolean => menu.url !== "",
};

export interface BotCommandOption {
  /** Without the slash. */
  readonly command: string;
  readonly description: string;
}
