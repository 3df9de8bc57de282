import { type CSSProperties, type PointerEvent, type ReactNode, useEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { type Point, scaleOf } from "../../base/logicalPixels.ts";
import text from "../../theme/text.module.css";
import { dismissDistance, tailOf } from "./pull.ts";
import styles from "./UnreadBadge.module.css";
import { useBadgeLabel } from "./useBadgeLabel.ts";

/** After it was pulled off, the badge returns unless its count is gone by then. */
const returnMs = 180;
const rest: Point = { x: 0, y: 0 };

interface UnreadBadgeProps {
  count: number;
  muted?: boolean;
  /** Lets the user pull the badge off. */
  onDismiss?: () => void;
  style?: CSSProperties;
}

/** The pill with an unread count. */
export function UnreadBadge({ count, muted = false, onDismiss, style }: UnreadBadgeProps) {
  const label = useBadgeLabel(count);
  if (count < 1) return null;
  const tone = muted ? styles.muted : styles.unmuted;
  const body = (
    <span className={classNames(text.caption, styles.body, label.length > 1 && styles.wide, tone)}>
      {label}
    </span>
  );
  if (!onDismiss) return style ? <span style={style}>{body}</span> : body;
  return (
    <PullableBadge tone={tone!} onDismiss={onDismiss} style={style}>
      {body}
    </PullableBadge>
  );
}

interface PullableBadgeProps {
  tone: string;
  onDismiss: () => void;
  style?: CSSProperties;
  children: ReactNode;
}

function PullableBadge({ tone, onDismiss, style, children }: PullableBadgeProps) {
  const start = useRef<{ x: number; y: number; scale: number; anchor: Point } | null>(null);
  const offset = useRef(rest);
  const hasMoved = useRef(false);
  const [drawnOffset, setDrawnOffset] = useState(rest);
  const [isDragging, setDragging] = useState(false);
  const [isDismissed, setDismissed] = useState(false);

  const reset = () => {
    offset.current = rest;
    start.current = null;
    setDrawnOffset(rest);
    setDragging(false);
    setDismissed(false);
  };
  useEffect(() => {
    if (!isDismissed) return;
    const timer = setTimeout(reset, returnMs);
    return () => clearTimeout(timer);
  }, [isDismissed]);

  const onPointerDown = (event: PointerEvent<HTMLSpanElement>) => {
    const element = event.currentTarget;
    const body = element.lastElementChild as HTMLElement;
    element.setPointerCapture(event.pointerId);
    start.current = {
      x: event.clientX,
      y: event.clientY,
      scale: scaleOf(element),
      anchor: { x: element.offsetWidth - body.offsetWidth / 2, y: body.offsetHeight / 2 },
    };
    hasMoved.current = false;
    setDragging(true);
  };
  const onPointerMove = (event: PointerEvent) => {
    const from = start.current;
    if (!from) return;
    offset.current = { x: (event.clientX - from.x) / from.scale, y: (event.clientY - from.y) / from.scale };
    if (Math.hypot(offset.current.x, offset.current.y) > 3) hasMoved.current = true;
    setDrawnOffset(offset.current);
  };
  const onPointerUp = () => {
    if (!start.current) return;
    if (Math.hypot(offset.current.x, offset.current.y) < dismissDistance) {
      reset();
      return;
    }
    start.current = null;
    setDragging(false);
    setDismissed(true);
    onDismiss();
  };

  if (isDismissed) return null;
  const tail = start.current && tailOf(start.current.anchor, drawnOffset);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a shortcut for fingers; the owner's menu does the same
    // biome-ignore lint/a11y/useKeyWithClickEvents: it only keeps a pull from being a tap on what lies below
    <span
      className={classNames(styles.box, tone, isDragging && styles.dragging)}
      style={
        { ...style, "--pull-x": `${drawnOffset.x}px`, "--pull-y": `${drawnOffset.y}px` } as CSSProperties
      }
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onPointerUp={onPointerUp}
      onPointerCancel={reset}
      onClick={(event) => hasMoved.current && event.stopPropagation()}
    >
      {tail && (
        <svg className={styles.tail} width="1" height="1" aria-hidden>
          <path d={tail.path} strokeWidth={tail.width} />
        </svg>
      )}
      {children}
    </span>
  );
}
