import { useState } from "react";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { miniThumbAddress } from "../../components/pictures/miniThumbAddress.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import styles from "./SpoilerCover.module.css";

/** Whether the message's picture is still a secret, and what a tap does: uncover it, or what it does to any. */
export function useSpoiler({ hasSpoiler, isVanishing, image }: ChatMessage, open: () => void) {
  const [seen, setSeen] = useState<number | null>(null);
  // Another picture in the same message is another secret.
  const isCovered = hasSpoiler === true && (isVanishing || seen !== (image?.id ?? 0));
  return {
    isCovered,
    onTap: isCovered && !isVanishing ? () => setSeen(image?.id ?? 0) : open,
  };
}

/** In the place of a picture that was sent as a spoiler. It shows no more of it than its colours. */
export function SpoilerCover({ message }: { message: ChatMessage }) {
  const address = miniThumbAddress(message.image);
  return (
    <span className={styles.cover}>
      {address && <img className={styles.colors} src={address} alt="" draggable={false} />}
      <span className={styles.mark}>
        <AppIcon icon={message.isVanishing ? "timer" : "spoiler"} size={22} />
      </span>
    </span>
  );
}
