/*
 * Arranges a picture, its caption, its reactions and its time. There are three exclusive layouts:
 * picture and caption in one bubble, the picture above a separate `TextBubble`, or the picture
 * without a caption. The picture's own element is built once and put into whichever layout
 * applies, and `OriginAbove` wraps them all.
 */
import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import { CaptionText } from "../blocks/CaptionText.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { MetaRow } from "../frame/MetaRow.tsx";
import { ReactionChips, ReactionRow } from "../frame/ReactionRow.tsx";
import { hasCaption } from "../hasCaption.ts";
import { hasRoomForReactions, mediaBubbleWidth } from "../mediaSizes.ts";
import { TextBubble } from "../TextBubble.tsx";
import floating from "./FloatingMeta.module.css";
import styles from "./media.module.css";
import { OriginAbove } from "./OriginAbove.tsx";
import { UploadOverlay } from "./UploadOverlay.tsx";

interface CaptionedMediaProps extends ContentProps {
  /** Of the picture, as its height. */
  width: number;
  height: number;
  children: ReactNode;
}

/** A photo or video with its caption: in one bubble, or each on its own, as the user set it. */
export function CaptionedMedia({ width: pictureWidth, height, children, ...props }: CaptionedMediaProps) {
  // The bubble may be wider than the picture; `data-narrow` then marks it for the style sheet.
  const width = mediaBubbleWidth(pictureWidth);
  const { message } = props;
  const { isGrouped, showMeta } = useTheme((theme) => ({
    isGrouped: theme.groupImageMessages,
    showMeta: theme.showMessageMetaIndicators,
  }));
  const isCaptioned = hasCaption(message);
  // With a caption the reactions belong to the text below, in `Caption` or `TextBubble`, so none
  // are drawn here that would show twice.
  const hasReactions = !isCaptioned && message.reactions.length > 0;
  // Without a caption they lie over the picture if there is room for their number, otherwise below
  // it. The two places exclude each other, so one `reactions` element serves both.
  const areOver = hasReactions && hasRoomForReactions({ width, height }, message.reactions.length);
  const reactions = <ReactionChips message={message} interactions={props.interactions} />;
  const media = (
    <div
      className={classNames(styles.media, !(isCaptioned && isGrouped) && styles.alone)}
      style={{ width }}
      data-video={message.video && ""}
      data-narrow={width > pictureWidth || undefined}
    >
      {children}
      {props.isOutgoing && message.isSending && <UploadOverlay {...props} />}
      <div className={styles.over}>
        {areOver && reactions}
        {showMeta && <MetaRow {...props} className={styles.pill} />}
      </div>
    </div>
  );
  // `isCaptioned` and `isGrouped` pick exactly one of these branches.
  return (
    <OriginAbove {...props}>
      {isCaptioned && isGrouped && (
        <div className={styles.grouped} style={{ width }}>
          {media}
          <Caption {...props} showMeta={showMeta} />
        </div>
      )}
      {isCaptioned && !isGrouped && (
        <div className={styles.separate}>
          {media}
          <TextBubble {...props} />
        </div>
      )}
      {!isCaptioned && (
        <div className={styles.separate}>
          {media}
          {hasReactions && !areOver && <div className={floating.reactions}>{reactions}</div>}
        </div>
      )}
    </OriginAbove>
  );
}

/** Below the picture, in the same bubble. */
function Caption({ showMeta, ...props }: ContentProps & { showMeta: boolean }) {
  const { message, interactions } = props;
  const hasReactions = message.reactions.length > 0;
  // The time has one place in the caption: at the end of the text, or beside the chips once there
  // are reactions. With `showMeta` off this is false, and React draws nothing for it.
  const meta = showMeta && <MetaRow {...props} />;
  return (
    <div className={styles.caption}>
      <CaptionText message={message} interactions={interactions} end={!hasReactions && meta} />
      {hasReactions && (
        <ReactionRow message={message} interactions={interactions}>
          {meta}
        </ReactionRow>
      )}
    </div>
  );
}
