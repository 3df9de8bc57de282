import { useState } from "react";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { miniThumbAddress } from "../../components/pictures/miniThumbAddress.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import styles from "./SpoilerCover.module.css";

/** Whether the message's picture is still a secret, and how to end that. */
export function useSpoiler({ hasSpoiler, image }: ChatMessage) {
  const [seen, setSeen] = useState<number | null>(null);
  // Another picture in the same message is another secret.
  return {
    isCovered: hasSpoiler === true && seen !== (image?.id ?? 0),
    uncover: () => setSeen(image?.id ?? 0),
  };
}

/** In the place of a picture that was sent as a spoiler. It shows no more of it than its colours. */
export function SpoilerCover({ message }: { message: ChatMessage }) {
  const address = miniThumbAddress(message.image);
  return (
    <span className={styles.cover}>
      {address && <img className={styles.colors} src={address} alt="" draggable={false} />}
      <span className={styles.mark}>
        <AppIcon icon="spoiler" size={22} />
      </span>
    </span>
  );
}
