import type { Contact } from "../../records/Contact.ts";
import { TDParse } from "../../records/TDParse.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";

export function parseContact(user: TdObject): Contact {
  return {
    userId: TdJson.integer(user, "id") ?? 0,
    name: TDParse.userName(user),
    username: TDParse.editableUsername(user),
    status: TDParse.userStatus(user),
    photo: TDParse.smallPhoto(TdJson.obj(user, "profile_photo")),
    isOnline: TDParse.isUserOnline(user),
  };
}

/** What stands below the name. */
export function contactSubtitle({ username, status }: Contact): string {
  return username ? `@${username}` : status;
}
