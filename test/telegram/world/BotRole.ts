import type { Written } from "../scheme/Tl.ts";
import type { Person } from "./Person.ts";

export type BotAnswer = Partial<Written<"messages.BotCallbackAnswer">>;

/** What makes somebody a bot. */
export interface BotRole {
  /** Names and descriptions. */
  readonly commands?: readonly (readonly [string, string])[];
  /** A mini app in place of the list of commands. */
  readonly menu?: { readonly text: string; readonly url: string };
  readonly description?: string;
  /** Its chat has topics, as groups may. */
  readonly hasTopics?: boolean;
  /** The address of the mini app that the bot is known for. */
  readonly mainApp?: string;
  /** Those of its other mini apps, by their names. */
  readonly apps?: Readonly<Record<string, string>>;
  /** To a button's data; without it, nobody answers. */
  readonly answer?: (data: string) => BotAnswer | Promise<BotAnswer>;
  /** From a mini app. */
  readonly receive?: (data: string) => void;
}

export function tlBotInfo({ id, bot }: Person): Written<"BotInfo"> | undefined {
  return (
    bot && {
      _: "botInfo",
      user_id: id,
      description: bot.description,
      commands: bot.commands?.map(([command, description]) => ({ _: "botCommand", command, description })),
      menu_button: bot.menu ? { _: "botMenuButton", ...bot.menu } : { _: "botMenuButtonDefault" },
    }
  );
}
