import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useBubbleWidth } from "../BubbleWidth.ts";
import type { ContentProps } from "../ContentProps.ts";
import { mediaSize } from "../mediaSizes.ts";
import { CaptionedMedia } from "./CaptionedMedia.tsx";

export function ImageContent(props: ContentProps) {
  const { message, interactions } = props;
  const { l10n } = useL10n();
  const size = mediaSize(message, useBubbleWidth());
  return (
    <CaptionedMedia {...props} width={size.width}>
      <Pressable style={size} label={l10n("composerImage")} onTap={() => interactions.onOpenImage(message)}>
        <TDImage image={message.image} showProgress />
      </Pressable>
    </CaptionedMedia>
  );
}
