import { TDParse } from "../../records/TDParse.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";

/** What chat rows show of a user. */
export interface Person {
  readonly name: string;
  readonly isBot: boolean;
  readonly hasMainWebApp: boolean;
  readonly isPremium: boolean;
  /** -1 for none. */
  readonly accentColorId: number;
  /** 0 for none. */
  readonly emojiStatusId: bigint;
}

export function parsePerson(user: TdObject): Person {
  const type = TdJson.obj(user, "type") ?? {};
  const isBot = type["@type"] === "userTypeBot";
  return {
    name: TDParse.userName(user),
    isBot,
    hasMainWebApp: isBot && (TdJson.boolean(type, "has_main_web_app") ?? false),
    isPremium: TdJson.boolean(user, "is_premium") ?? false,
    accentColorId: TdJson.integer(user, "accent_color_id") ?? -1,
    emojiStatusId: emojiStatusId(user),
  };
}

/** The custom emoji beside the user's name; 0 for none. */
export function emojiStatusId(user: TdObject): bigint {
  const status = TdJson.obj(user, "emoji_status") ?? {};
  const type = TdJson.obj(status, "type") ?? {};
  return TdJson.int64(type, "custom_emoji_id") ?? TdJson.int64(status, "custom_emoji_id") ?? 0n;
}
