/*
 * Draws a sticker message as nested layers around one pressable picture. The props go on whole to
 * `OriginAbove`, which adds the forward source and the quote, and to `FloatingMeta`; the tap hands
 * the message to `interactions.onOpenSticker`.
 */
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { StickerPicture } from "../../../stickers/StickerPicture.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { stickerSize } from "../mediaSizes.ts";
import { FloatingMeta } from "./FloatingMeta.tsx";
import { OriginAbove } from "./OriginAbove.tsx";

/** A sticker of any kind. */
export function StickerContent(props: ContentProps) {
  const { message, interactions } = props;
  const { l10n } = useL10n();
  // The size comes from the message, not the loaded picture: 512 × 256 gives 120 × 60, and missing
  // dimensions give 120 × 120.
  return (
    <OriginAbove {...props}>
      <FloatingMeta {...props} isPill>
        <Pressable
          style={stickerSize(message)}
          label={l10n("messageActionSticker")}
          onTap={() => interactions.onOpenSticker(message)}
        >
          <StickerPicture message={message} />
        </Pressable>
      </FloatingMeta>
    </OriginAbove>
  );
}
