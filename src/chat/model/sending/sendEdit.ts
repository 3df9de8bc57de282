import type { Message } from "../../../../protocol/generated/td.ts";
import { editedElsewhere } from "../../../l10n/refusalText.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { keepLook } from "./keepLook.ts";
import { findEntities } from "./mediaParts.ts";
import type { EditedMessage, OutboxEntry } from "./OutboxEntry.ts";
import { outboxRequest } from "./outboxRequest.ts";
import { wasChangedSince } from "./wasChangedSince.ts";

export interface EditOutcome {
  /** As Telegram has it now; undefined when it can't be told. */
  readonly message?: Message;
  readonly refusal?: { readonly error: unknown };
}

/**
 * Gives a message its new text, unless it got a newer one elsewhere while there was no line. Undefined when the text isn't
 * wanted any more, or the library died: then nobody knows whether it was in time.
 */
export async function sendEdit(
  td: TdAccount,
  chat_id: number,
  entry: OutboxEntry,
  { messageId: message_id }: EditedMessage,
  isWanted: () => boolean,
): Promise<EditOutcome | undefined> {
  const look = () => td.ask({ "@type": "getMessage", chat_id, message_id });
  try {
    for (const part of entry.parts) await findEntities(part, td);
    await td.whenUpToDate();
    const before = await look();
    if (!isWanted()) return undefined;
    if (before && wasChangedSince(before, entry)) throw new TdError(409, editedElsewhere, td.clientId);
    if (before) keepLook(before, entry);
    const message = (await outboxRequest(td, chat_id, entry)) as Message;
    return isWanted() ? { message } : undefined;
  } catch (error) {
    if (error instanceof TdLostError) return undefined;
    const message = await look();
    return isWanted() ? { message, refusal: { error } } : undefined;
  }
}
