import { type CSSProperties, type PointerEvent, type ReactNode, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { pointInside } from "../../base/logicalPixels.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { IconButton } from "../controls/IconButton.tsx";
import styles from "./SortableRows.module.css";
import { useFocusHeir } from "./useFocusHeir.ts";

interface SortableRowsProps {
  count: number;
  keyAt: (index: number) => string;
  onMove: (from: number, to: number) => void;
  className?: string;
  /** The handle, by which the row is pulled or moved with the arrow keys, belongs somewhere in it. */
  children: (index: number, handle: ReactNode) => ReactNode;
}

/** Rows of one height that the user puts in order. */
export function SortableRows({ count, keyAt, onMove, className, children }: SortableRowsProps) {
  /** A row that is being pulled, and the position that it would take. */
  const [pulled, setPulled] = useState<{ from: number; to: number } | null>(null);
  const move = (from: number, to: number) => {
    if (to !== from && to >= 0 && to < count) onMove(from, to);
  };
  return (
    <ul className={classNames(styles.list, className)}>
      {Array.from({ length: count }, (_, index) => (
        <SortableRow
          key={keyAt(index)}
          shift={pulled ? shiftOf(index, pulled) : 0}
          isPulled={pulled?.from === index}
          onPull={(by) => setPulled({ from: index, to: Math.min(count - 1, Math.max(0, index + by)) })}
          onDrop={() => {
            if (pulled) move(index, pulled.to);
            setPulled(null);
          }}
          onMove={(by) => move(index, index + by)}
        >
          {(handle) => children(index, handle)}
        </SortableRow>
      ))}
    </ul>
  );
}

interface SortableRowProps {
  /** By so many rows, to make room. */
  shift: number;
  isPulled: boolean;
  /** By so many rows, downwards. */
  onPull: (by: number) => void;
  onDrop: () => void;
  /** The arrow keys on the handle. */
  onMove: (by: number) => void;
  children: (handle: ReactNode) => ReactNode;
}

function SortableRow({ shift, isPulled, onPull, onDrop, onMove, children }: SortableRowProps) {
  const { l10n } = useL10n();
  const row = useFocusHeir<HTMLLIElement>();
  const start = useRef<number | null>(null);

  /** Where the pointer is in the list, which may scroll meanwhile. */
  const heightOf = (event: PointerEvent) => {
    const list = row.current!.parentElement!;
    return pointInside(list, event.clientX, event.clientY).y + list.scrollTop;
  };
  const pull = (event: PointerEvent) => {
    if (start.current === null) return;
    const { style, offsetTop, offsetHeight, parentElement } = row.current!;
    const lowest = parentElement!.childElementCount * offsetHeight - offsetHeight;
    const top = Math.min(lowest, Math.max(0, offsetTop + heightOf(event) - start.current));
    style.setProperty("--way", `${top - offsetTop}px`);
    onPull(Math.round((top - offsetTop) / offsetHeight));
  };
  const drop = () => {
    if (start.current === null) return;
    start.current = null;
    row.current!.style.removeProperty("--way");
    onDrop();
  };
  const handle = (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button within takes the focus
    <span
      className={styles.handle}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        start.current = heightOf(event);
        event.currentTarget.setPointerCapture(event.pointerId);
      }}
      onPointerMove={pull}
      onPointerUp={drop}
      onPointerCancel={drop}
      onKeyDown={(event) => {
        if (event.key !== "ArrowUp" && event.key !== "ArrowDown") return;
        event.preventDefault();
        onMove(event.key === "ArrowUp" ? -1 : 1);
        // The row may have lost it on its way.
        const button = event.target as HTMLElement;
        requestAnimationFrame(() => button.focus());
      }}
    >
      <IconButton icon="dragHandle" label={l10n("musicPlayerMove")} />
    </span>
  );
  return (
    <li
      ref={row}
      className={styles.row}
      style={{ "--shift": shift } as CSSProperties}
      data-pulled={isPulled || undefined}
    >
      {children(handle)}
    </li>
  );
}

/** The rows between a pulled one's old and new position make room. */
function shiftOf(index: number, { from, to }: { from: number; to: number }): number {
  if (index > from && index <= to) return -1;
  return index < from && index >= to ? 1 : 0;
}
