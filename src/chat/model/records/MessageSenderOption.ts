import type { MessageSender } from "../../../../protocol/generated/td.ts";
import type { TdFileRef } from "../../../records/TdFileRef.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";

/** An identity that the user may post as. */
export interface MessageSenderOption {
  readonly sender: MessageSender;
  /** A user, or a chat when below 0. */
  readonly id: number;
  readonly title: string;
  readonly photo?: TdFileRef;
  /** Posting as this identity needs a premium account. */
  readonly needsPremium: boolean;
}

export const MessageSenderOption = {
  sameSender(option: MessageSenderOption, sender: TdObject): boolean {
    if (sender["@type"] !== option.sender["@type"]) return false;
    return TdJson.integer(sender, "user_id") === option.id || TdJson.integer(sender, "chat_id") === option.id;
  },
};
