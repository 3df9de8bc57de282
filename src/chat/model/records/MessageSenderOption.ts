import type { MessageSender } from "../../../../protocol/generated/td.ts";
import { senderId } from "../../../records/senderId.ts";
import type { TdFileRef } from "../../../records/TdFileRef.ts";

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
  sameSender(option: MessageSenderOption, sender: MessageSender): boolean {
    return senderId(sender) === option.id;
  },
};
