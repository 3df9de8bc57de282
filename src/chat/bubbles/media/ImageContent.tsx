/*
 * Shows a photo as a pressable picture inside `CaptionedMedia`, which adds caption, time and
 * reactions. While the spoiler covers it, the cover and its label replace the picture, and
 * `useSpoiler` supplies the tap for both states.
 */
import { useRef } from "react";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { MessagePicture } from "../../../media/images/MessagePicture.tsx";
import { coverLabel, SpoilerCover, useSpoiler } from "../../../media/spoilers/SpoilerCover.tsx";
import { useBubbleWidth } from "../BubbleWidth.ts";
import type { ContentProps } from "../ContentProps.ts";
import { mediaSize } from "../mediaSizes.ts";
import { CaptionedMedia } from "./CaptionedMedia.tsx";

export function ImageContent(props: ContentProps) {
  const { message, interactions } = props;
  const { l10n } = useL10n();
  const picture = useRef<HTMLButtonElement>(null);
  // One size goes to both the frame and the button, so they agree.
  const size = mediaSize(message, useBubbleWidth());
  // The ref is read at the tap, when the button is mounted; during the first render it would still
  // be null.
  const { isCovered, onTap } = useSpoiler(message, () => interactions.onOpenImage(message, picture.current));
  return (
    <CaptionedMedia {...props} {...size}>
      <Pressable
        ref={picture}
        style={size}
        label={isCovered ? coverLabel(message) : l10n("composerImage")}
        onTap={onTap}
      >
        {isCovered ? (
          <SpoilerCover message={message} />
        ) : (
          <MessagePicture image={message.image} showProgress />
        )}
      </Pressable>
    </CaptionedMedia>
  );
}
