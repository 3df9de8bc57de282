import { type ComponentProps, useMemo } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { followMessages } from "../../records/followMessages.ts";
import { mayBeSaved } from "../../tdlib/messageRights.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { openVanishing } from "../vanishing/openVanishing.ts";
import { FullImageViewer, type ViewedImage } from "./FullImageViewer.tsx";
import { keyOf, type PhotoList, PhotoRow } from "./PhotoRow.ts";
import { showViewer } from "./showImages.tsx";

/** Shows a message's picture over everything, among the photos of the others: those after it, and those `before` it. */
export async function showPhotos(
  td: TdAccount,
  message: ChatMessage,
  others: PhotoList,
  from?: Element | null,
  before?: PhotoList,
): Promise<void> {
  const isAlone = message.isVanishing || !ChatMessage.isPhoto(message);
  const row = isAlone ? new PhotoRow(message, { items: [message] }) : new PhotoRow(message, others, before);
  const end = new AbortController();
  const vanishing = message.isVanishing ? openVanishing(td, message, () => end.abort()) : undefined;
  const following = vanishing ? undefined : followMessages(td.updates, row.renew);
  await showViewer((onClose) => {
    end.signal.addEventListener("abort", onClose);
    const seen = () => vanishing?.seen();
    return <PhotoViewer td={td} row={row} from={from ?? undefined} onSeen={seen} onClose={onClose} />;
  });
  following?.dispose();
  row.dispose();
  vanishing?.dispose();
}

interface PhotoViewerProps
  extends Pick<ComponentProps<typeof FullImageViewer>, "from" | "onSeen" | "onClose"> {
  td: TdAccount;
  row: PhotoRow;
}

function PhotoViewer({ td, row, ...props }: PhotoViewerProps) {
  const photos = useSelector(row, () => row.photos, shallowEqual);
  const missing = useSelector(row, () => row.missing, shallowEqual);
  const images = useMemo<readonly ViewedImage[]>(
    () =>
      photos.map((photo) => ({
        key: keyOf(photo),
        image: photo.image!,
        mayBeSaved: () => mayBeSaved(td, photo.chatId ?? 0, photo.id),
      })),
    [td, photos],
  );
  return (
    <FullImageViewer
      {...props}
      images={images}
      firstKey={keyOf(row.opened)}
      missing={missing}
      onLook={row.look}
    />
  );
}
