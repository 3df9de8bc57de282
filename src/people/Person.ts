import type { emojiStatus, user } from "../../protocol/generated/td.ts";
import { TDParse } from "../records/TDParse.ts";
import type { TdFileRef } from "../records/TdFileRef.ts";
import { TdJson } from "../tdlib/TdJson.ts";

/** How somebody looks beside what they wrote and in every list: a user, or a chat that writes as itself. */
export interface Party {
  /** A user's id, or a chat's when below 0. */
  readonly id: number;
  /** Never empty. */
  readonly name: string;
  readonly photo?: TdFileRef;
  readonly isPremium: boolean;
  /** -1 for none. */
  readonly accentColorId: number;
  /** The custom emoji beside the name; 0 for none. */
  readonly emojiStatusId: bigint;
}

/** A user, as everything in the program shows them. */
export interface Person extends Party {
  /** Without "@". */
  readonly username?: string;
  /** As Telegram has it, digits only; empty when the user hides it. */
  readonly phone: string;
  readonly isOnline: boolean;
  readonly isBot: boolean;
  readonly hasMainWebApp: boolean;
  readonly isContact: boolean;
  /** All that TDLib tells; `TDParse.userStatus` says in words when they were last online. */
  readonly user: user;
}

export function parsePerson(user: user): Person {
  const type = TdJson.obj(user, "type");
  return {
    id: TdJson.integer(user, "id") ?? 0,
    name: TDParse.userName(user),
    username: TDParse.primaryUsername(user),
    phone: TdJson.str(user, "phone_number") ?? "",
    photo: TDParse.smallPhoto(TdJson.obj(user, "profile_photo")),
    isOnline: TDParse.isUserOnline(user),
    isBot: type?.["@type"] === "userTypeBot",
    hasMainWebApp: TdJson.boolean(type, "has_main_web_app") ?? false,
    isContact: TdJson.boolean(user, "is_contact") ?? false,
    isPremium: TdJson.boolean(user, "is_premium") ?? false,
    accentColorId: TdJson.integer(user, "accent_color_id") ?? -1,
    emojiStatusId: emojiStatusId(TdJson.obj(user, "emoji_status")),
    user,
  };
}

/** A collectible gift is worn as the emoji of its model. */
function emojiStatusId(status: emojiStatus | undefined): bigint {
  const type = TdJson.obj(status, "type");
  return TdJson.int64(type, "custom_emoji_id") ?? TdJson.int64(type, "model_custom_emoji_id") ?? 0n;
}
