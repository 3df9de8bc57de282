import { useLayoutEffect, useRef, useState } from "react";
import { pointInside, type Rect, scaleOf } from "../../../base/logicalPixels.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { moveInMenu } from "../../../components/overlay/popup/moveInMenu.ts";
import { useOutsidePress } from "../../../components/overlay/useOutsidePress.ts";
import { useAccount } from "../../../models/useAccount.ts";
import type { MessageReaction } from "../../../records/MessageReaction.ts";
import { useLogicalSize } from "../../../theme/root/LogicalScreen.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import { type AvailableReactions, isSameEmoji } from "../../model/actions/availableReactions.ts";
import type { MessageAction } from "../MessageAction.ts";
import { ReactionBar } from "../reactions/ReactionBar.tsx";
import { ReactionPicker } from "../reactions/ReactionPicker.tsx";
import { actionTops } from "./actionTops.ts";
import { MessageActionMenu } from "./MessageActionMenu.tsx";
import styles from "./MessageActionOverlay.module.css";
import { menuShape } from "./menuShape.ts";

const barHeight = 48;
const pickerHeight = 268;

/** What the user chose: an action, an emoji or the id of a custom one. */
export type MessageChoice = { readonly action: MessageAction } | { readonly reaction: string | bigint };

interface MessageActionOverlayProps {
  actions: readonly MessageAction[];
  note?: string;
  canReact: boolean;
  /** Undefined for all. */
  reactions?: AvailableReactions;
  /** Those that the message has already. */
  given: readonly MessageReaction[];
  /** As high as the message and as wide as its conversation, in window pixels. */
  rect?: DOMRect;
  onClose: (choice?: MessageChoice) => void;
}

/** Dims the screen and shows a message's reactions and actions beside it. */
export function MessageActionOverlay(props: MessageActionOverlayProps) {
  const { actions, note, canReact, reactions, given, rect, onClose } = props;
  const { emojiPacks } = useAccount();
  const layer = useRef<HTMLDivElement>(null);
  const [message, setMessage] = useState<Rect>();
  const [isExpanded, setExpanded] = useState(false);
  const screen = useLogicalSize();
  const fontScale = useTheme((theme) => theme.fontScale / theme.interfaceScale);
  const shape = menuShape(actions, note !== undefined, fontScale, screen.width - 8);
  const packs = useSelector(emojiPacks, (store) => store.packs);
  const outside = useOutsidePress(() => onClose());
  useLayoutEffect(() => {
    if (!rect?.height) return;
    const scale = scaleOf(layer.current!);
    const corner = pointInside(layer.current!, rect.left, rect.top);
    setMessage({ ...corner, width: rect.width / scale, height: rect.height / scale });
  }, [rect]);

  const isChosen = (reaction: string | bigint) =>
    given.some(({ isChosen, emoji, customEmojiId }) => {
      if (typeof reaction === "bigint") return isChosen && customEmojiId === reaction;
      return isChosen && customEmojiId === 0n && isSameEmoji(emoji!, reaction);
    });
  const react = (reaction: string | bigint) => onClose({ reaction });
  const top = actionTops(screen.height, message, {
    reactions: canReact ? (isExpanded ? pickerHeight : barHeight) : 0,
    menu: isExpanded ? 0 : shape.height,
  });
  const width = message && Math.min(Math.max(message.width, shape.width + 16), screen.width);
  const across = width && { left: Math.min(message.x, screen.width - width), width };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the menu is the layer around it
    <div ref={layer} className={styles.layer} onKeyDown={moveInMenu}>
      <div className={styles.dim} aria-hidden {...outside} />
      {canReact && (
        <div className={styles.block} style={{ ...across, top: top.reactions }}>
          {isExpanded ? (
            <ReactionPicker available={reactions} packs={packs} isChosen={isChosen} onReact={react} />
          ) : (
            <ReactionBar
              available={reactions}
              isChosen={isChosen}
              onReact={react}
              onExpand={() => {
                void emojiPacks.loadIfNeeded();
                setExpanded(true);
              }}
            />
          )}
        </div>
      )}
      {!isExpanded && (
        <div className={styles.block} style={{ ...across, top: top.menu }}>
          <MessageActionMenu
            actions={actions}
            note={note}
            shape={shape}
            onSelected={(action) => onClose({ action })}
          />
        </div>
      )}
    </div>
  );
}
