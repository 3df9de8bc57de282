import { ChatMessage } from "../../records/ChatMessage.ts";
import { mayBeSaved } from "../../tdlib/messageRights.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { openVanishing } from "../vanishing/openVanishing.ts";
import { isOpenPhoto, PhotoRow, type PhotoSource } from "./PhotoRow.ts";
import { showImages } from "./showImages.tsx";

/** Shows a message's picture over everything, among the photos of the others. */
export async function showPhotos(
  td: TdAccount,
  message: ChatMessage,
  others: readonly ChatMessage[],
  from?: Element | null,
  /** More of the others come from there. */
  source?: PhotoSource,
): Promise<void> {
  const photos = others.filter(
    (other) => isOpenPhoto(other) || (other.id === message.id && ChatMessage.isPhoto(other)),
  );
  const index = photos.findIndex(({ id }) => id === message.id);
  // Other pictures aren't among the photos, and are shown alone.
  const isAlone = index < 0 || message.isVanishing;
  const shown = (isAlone ? [message] : photos).filter(({ image }) => image);
  const row = new PhotoRow(shown, isAlone ? undefined : source);
  const end = new AbortController();
  const vanishing = message.isVanishing ? openVanishing(td, message, () => end.abort()) : undefined;
  await showImages(
    row,
    shown.findIndex(({ id }) => id === message.id),
    from,
    {
      mayBeSaved: (index) => mayBeSaved(td, row.photos[index]!.chatId ?? 0, row.photos[index]!.id),
      onSeen: () => vanishing?.seen(),
      end: end.signal,
    },
  );
  row.dispose();
  vanishing?.dispose();
}
