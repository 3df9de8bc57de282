import { type PointerEvent, useRef, useState } from "react";
import { classNames } from "../base/classNames.ts";
import { scaleOf } from "../base/logicalPixels.ts";
import styles from "./Divider.module.css";

const keyStep = 24;

interface DividerProps {
  /** It stands between two things that lie side by side. */
  isVertical?: boolean;
  /** What it divides, for screen readers. */
  label: string;
  /** By how many layout pixels it was pulled, to the right or down. */
  onDrag: (by: number) => void;
  onDragEnd?: () => void;
  className?: string;
}

/** A border that can be pulled, with a pointer or with the arrow keys. */
export function Divider({ isVertical = true, label, onDrag, onDragEnd, className }: DividerProps) {
  const element = useRef<HTMLDivElement>(null);
  const last = useRef<number | null>(null);
  const [percent, setPercent] = useState(50);
  const tellPosition = () => {
    const { offsetLeft, offsetTop, parentElement } = element.current!;
    const { offsetWidth, offsetHeight } = parentElement!;
    setPercent(Math.round((isVertical ? offsetLeft / offsetWidth : offsetTop / offsetHeight) * 100));
  };
  const positionOf = (event: PointerEvent) => (isVertical ? event.clientX : event.clientY);
  const end = () => {
    if (last.current === null) return;
    last.current = null;
    tellPosition();
    onDragEnd?.();
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a line can't be pulled
    <div
      ref={element}
      role="separator"
      aria-valuenow={percent}
      tabIndex={0}
      aria-label={label}
      aria-orientation={isVertical ? "vertical" : "horizontal"}
      className={classNames(styles.divider, !isVertical && styles.horizontal, className)}
      onFocus={tellPosition}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        last.current = positionOf(event);
        event.currentTarget.setPointerCapture(event.pointerId);
      }}
      onPointerMove={(event) => {
        if (last.current === null) return;
        const way = positionOf(event) - last.current;
        last.current = positionOf(event);
        onDrag(way / scaleOf(event.currentTarget));
      }}
      onPointerUp={end}
      onPointerCancel={end}
      onKeyDown={(event) => {
        const keys = isVertical ? ["ArrowLeft", "ArrowRight"] : ["ArrowUp", "ArrowDown"];
        const direction = keys.indexOf(event.key);
        if (direction < 0) return;
        event.preventDefault();
        onDrag(direction === 0 ? -keyStep : keyStep);
        tellPosition();
        onDragEnd?.();
      }}
    />
  );
}
