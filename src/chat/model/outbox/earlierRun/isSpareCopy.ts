import type { Message } from "../../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { contentAnew } from "../contentAnew.ts";
import { insist } from "./insist.ts";
import { isSameContent } from "./isSameContent.ts";
import { OwnMessages } from "./OwnMessages.ts";

/**
 * Whether a message that TDLib gave up on is one that arrived as an earlier run ended. TDLib sends it once more after a
 * restart, mostly without telling, and by then the outbox has found it at Telegram.
 */
export async function isSpareCopy(td: TdAccount, failed: Message): Promise<boolean> {
  const own = new OwnMessages(td, failed.chat_id);
  try {
    await insist(() => own.readRemote(Number.POSITIVE_INFINITY, [failed.sender_id]));
    return own.candidates.some((message) => !message.sending_state && isSame(failed, message));
  } finally {
    own.dispose();
  }
}

function isSame(failed: Message, { content, forward_info }: Message): boolean {
  if (failed.forward_info || forward_info)
    return failed.forward_info?.date === forward_info?.date && failed.content["@type"] === content["@type"];
  try {
    return isSameContent(contentAnew(failed.content), content, true);
  } catch {
    // Its file is gone.
    return false;
  }
}
