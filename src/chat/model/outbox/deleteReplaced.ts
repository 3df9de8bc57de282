import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { deleteMessages } from "./deleteMessages.ts";
import { isSameContent } from "./earlierRun/isSameContent.ts";
import { hasFailed } from "./hasFailed.ts";
import type { OutboxPart } from "./OutboxEntry.ts";

/** Deletes the failed message whose place a part takes. In another run its id may belong to something else. */
export async function deleteReplaced(td: TdAccount, chat_id: number, part: OutboxPart): Promise<void> {
  const { replaces: message_id, content } = part;
  if (message_id === undefined) return;
  try {
    const old = await td.query({ "@type": "getMessage", chat_id, message_id });
    const isForwarded = content["@type"] === "inputMessageForwarded";
    if (hasFailed(old) && (isForwarded || isSameContent(content, old.content, true)))
      await deleteMessages(td, chat_id, [message_id]);
  } catch (error) {
    if (error instanceof TdLostError) throw error;
  }
  part.replaces = undefined;
}
