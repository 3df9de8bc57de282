/*
 * Shows one message's sticker large, with a bar below that leads to its set. The picture comes
 * from the message itself, so it needn't wait for the set; useStickerSet supplies just the title
 * and whether the set is installed. A sticker without a set keeps the bar, but it is disabled and
 * has no state text or chevron.
 */
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { telegramText } from "../../l10n/telegramText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { StickerPicture } from "../StickerPicture.tsx";
import styles from "./sets.module.css";
import { useStickerSet } from "./useStickerSet.ts";

/** The sticker of a message, large, over the way to the set that it comes from. */
export function StickerViewer({ message }: { message: ChatMessage }) {
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const { stickerSetId: setId } = message;
  const { value: set } = useStickerSet(setId);
  // The general word for a sticker stands in while the set loads, when it can't be had and when
  // there is none. It takes || and not ??, because a title of mere spaces trims to an empty
  // string, which must fall back too.
  const title = set?.title.trim() || telegramText("messageActionSticker");
  return (
    <div className={styles.viewer}>
      <NavHeader title="" />
      <div className={styles.stage}>
        <div className={styles.large}>
          {/* As many as its file has: it is looked at alone. */}
          <StickerPicture message={message} frameRate={60} />
        </div>
      </div>
      <Pressable
        className={styles.bar}
        disabled={!setId}
        onTap={() => setId && void navigator.push("stickerSet", { setId })}
      >
        <span className={styles.thumb}>
          <StickerPicture message={message} />
        </span>
        <span dir="auto" className={styles.name}>
          {title}
        </span>
        {setId !== undefined && (
          <>
            <span className={styles.state}>
              {l10n(set?.isInstalled ? "stickerViewerInCollection" : "stickerViewerView")}
            </span>
            <AppIcon icon="chevronRight" size={18} color="var(--color-secondary-label)" />
          </>
        )}
      </Pressable>
    </div>
  );
}
