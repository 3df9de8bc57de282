import { whenSaved } from "../../../platform/whenSaved.ts";
import { orDone } from "../../../tdlib/choices/orDone.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/**
 * Deletes messages. The disk may still name them as something to be sent: the next run would look for them in vain, and
 * send them again.
 */
export async function deleteMessages(
  td: Pick<TdAccount, "preferences" | "query">,
  chat_id: number,
  message_ids: readonly number[],
  revoke = true,
): Promise<void> {
  await whenSaved(td.preferences);
  const areGone = async () => {
    const { messages } = await td.query({ "@type": "getMessages", chat_id, message_ids });
    return messages.every((message) => message === null);
  };
  await orDone(td.query({ "@type": "deleteMessages", chat_id, message_ids, revoke }), areGone);
}
