import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { miniThumbAddress } from "../../components/pictures/miniThumbAddress.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import { lifetimeText } from "../vanishing/lifetimeText.ts";
import styles from "./SpoilerCover.module.css";

/** Whether the message's picture is still a secret, and what a tap does: uncover it, or what it does to any. */
export function useSpoiler({ hasSpoiler, isVanishing, image }: Partial<ChatMessage>, open: () => void) {
  const [seen, setSeen] = useState<number | null>(null);
  // Another picture in the same message is another secret.
  const isCovered = hasSpoiler === true && (isVanishing || seen !== (image?.id ?? 0));
  return {
    isCovered,
    onTap: isCovered && !isVanishing ? () => setSeen(image?.id ?? 0) : open,
  };
}

/** What it is, for whoever doesn't see it. */
export const coverLabel = (message: Partial<ChatMessage>): string =>
  lifetimeText(message) ?? AppStrings.t("richTextComposerFormatSpoiler");

/** In the place of a picture that was sent as a spoiler. It shows no more of it than its colours. */
export function SpoilerCover({ message }: { message: Partial<ChatMessage> }) {
  const address = miniThumbAddress(message.image);
  const lifetime = lifetimeText(message);
  return (
    <span className={styles.cover}>
      {address && <img className={styles.colors} src={address} alt="" draggable={false} />}
      <span className={styles.middle}>
        <span className={styles.mark}>
          <AppIcon icon={message.isVanishing ? "timer" : "spoiler"} size={22} />
        </span>
        {lifetime && <span className={classNames(styles.words, text.footnote)}>{lifetime}</span>}
      </span>
    </span>
  );
}
