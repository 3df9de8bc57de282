import { ChatMessage } from "../../records/ChatMessage.ts";
import { mayBeSaved } from "../../tdlib/messageRights.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { openVanishing } from "../vanishing/openVanishing.ts";
import { showImages } from "./showImages.tsx";

/** Shows a message's picture over everything, among the photos of the others. */
export async function showPhotos(
  td: TdAccount,
  message: ChatMessage,
  others: readonly ChatMessage[],
  from?: Element | null,
): Promise<void> {
  // Turning the pages mustn't uncover what is still covered.
  const photos = others.filter(
    (other) => ChatMessage.isPhoto(other) && (other.id === message.id || !other.hasSpoiler),
  );
  const index = photos.findIndex(({ id }) => id === message.id);
  // Other pictures aren't among the photos, and are shown alone.
  const shown = (index < 0 || message.isVanishing ? [message] : photos).filter(({ image }) => image);
  const end = new AbortController();
  const vanishing = message.isVanishing ? openVanishing(td, message, () => end.abort()) : undefined;
  await showImages(
    shown.map(({ image }) => image!),
    shown.findIndex(({ id }) => id === message.id),
    from,
    {
      mayBeSaved: (index) => mayBeSaved(td, shown[index]!.chatId ?? 0, shown[index]!.id),
      onSeen: () => vanishing?.seen(),
      end: end.signal,
    },
  );
  vanishing?.dispose();
}
