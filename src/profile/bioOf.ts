import type { userFullInfo } from "../../protocol/generated/td.ts";

/** What the user says of themselves, or a bot's makers of the bot; may be empty. */
export function bioOf(info: userFullInfo | undefined): string {
  return (info?.bio?.text || info?.bot_info?.short_description || "").trim();
}
