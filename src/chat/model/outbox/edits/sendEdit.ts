import type { Message } from "../../../../../protocol/generated/td.ts";
import { editedElsewhere } from "../../../../l10n/refusalText.ts";
import { whenSaved } from "../../../../platform/whenSaved.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { TdError } from "../../../../tdlib/TdError.ts";
import { TdLostError } from "../../../../tdlib/TdLostError.ts";
import { untilAnswered } from "../../../../tdlib/untilAnswered.ts";
import { findEntities } from "../../sending/mediaParts.ts";
import { keepLook } from "./keepLook.ts";
import type { TextEdit } from "./TextEdit.ts";
import { hasTaken, wasChangedSince } from "./wasChangedSince.ts";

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
  edit: TextEdit,
  isWanted: () => boolean,
): Promise<EditOutcome | undefined> {
  const look = () => td.ask({ "@type": "getMessage", chat_id, message_id: edit.messageId });
  const change = async () => {
    await td.whenUpToDate();
    const before = await look();
    if (!isWanted()) return before;
    if (before && wasChangedSince(before, edit)) throw new TdError(409, editedElsewhere, td.clientId);
    if (before) keepLook(before, edit);
    return ask(td, chat_id, edit);
  };
  try {
    await findEntities(edit, td);
    await whenSaved(td.preferences);
    // TDLib gives up on what Telegram may have. Asked again, that says whether it does.
    const message = await untilAnswered(change, isWanted);
    return isWanted() ? { message } : undefined;
  } catch (error) {
    if (error instanceof TdLostError) return undefined;
    const message = await look();
    if (!isWanted()) return undefined;
    return message && hasTaken(message, edit) ? { message } : { message, refusal: { error } };
  }
}

function ask(
  td: TdAccount,
  chat_id: number,
  { messageId: message_id, isCaption, isCaptionAbove, content }: TextEdit,
): Promise<Message> {
  const message = { chat_id, message_id };
  return isCaption && content["@type"] === "inputMessageText"
    ? td.query({
        "@type": "editMessageCaption",
        ...message,
        caption: content.text,
        show_caption_above_media: isCaptionAbove,
      })
    : td.query({ "@type": "editMessageText", ...message, input_message_content: content });
}
