/** The button beside the input field of a chat with a bot. */
export interface BotMenuInfo {
  readonly text: string;
  /** As TDLib wants it back to open the mini app. */
  readonly url: string;
  /** Where that leads. */
  readonly address: string;
}

export const BotMenuInfo = {
  isWebApp: (menu: BotMenuInfo): boolean => menu.url !== "",
};

export interface BotCommandOption {
  /** Without the slash. */
  readonly command: string;
  readonly description: string;
}
