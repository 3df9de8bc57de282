import { type KeyboardEvent, useEffect, useLayoutEffect, useRef } from "react";
import { flushSync } from "react-dom";
import { classNames } from "../../base/classNames.ts";
import { datePartName } from "../../l10n/formats.ts";
import styles from "./WheelColumn.module.css";

const rowHeight = 36;

interface WheelColumnProps {
  part: "year" | "month" | "day" | "hour" | "minute";
  values: readonly string[];
  index: number;
  onChange: (index: number) => void;
}

/** Values for a part of a date: the column is turned until the wanted one is in the middle. */
export function WheelColumn({ part, values, index, onChange }: WheelColumnProps) {
  const wheel = useRef<HTMLDivElement>(null);
  const latest = useRef({ index, onChange });
  useLayoutEffect(() => {
    latest.current = { index, onChange };
  });
  useLayoutEffect(() => {
    wheel.current!.scrollTop = index * rowHeight;
  }, [index]);
  useEffect(() => {
    const element = wheel.current!;
    const settle = () => {
      const turnedTo = Math.round(element.scrollTop / rowHeight);
      // It may only have followed another wheel: past February the 31st is there again.
      if (turnedTo !== latest.current.index) flushSync(() => latest.current.onChange(turnedTo));
      // Whoever was asked may have kept the old value, or taken another one.
      element.scrollTop = latest.current.index * rowHeight;
    };
    // It may still be turning when the user goes on with what was chosen.
    const settleNow = ({ target }: Event) => {
      // Out of the page it has no position.
      const isThere = element.clientHeight > 0;
      const isTurned = isThere && Math.round(element.scrollTop / rowHeight) !== latest.current.index;
      if (isTurned && !(target instanceof Node && element.contains(target))) settle();
    };
    element.addEventListener("scrollend", settle);
    // With the window's keyboard the lock falls, which takes the wheel out of the page.
    for (const type of ["pointerdown", "keydown", "blur"]) window.addEventListener(type, settleNow, true);
    return () => {
      element.removeEventListener("scrollend", settle);
      for (const type of ["pointerdown", "keydown", "blur"])
        window.removeEventListener(type, settleNow, true);
    };
  }, []);

  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    if (!step) return;
    event.preventDefault();
    onChange(Math.max(0, Math.min(values.length - 1, index + step)));
  };
  return (
    <div
      ref={wheel}
      className={styles.wheel}
      role="spinbutton"
      data-part={part}
      tabIndex={0}
      aria-label={datePartName(part)}
      aria-valuenow={index}
      aria-valuetext={values[index]}
      onKeyDown={onKeyDown}
    >
      {values.map((value, position) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys do the same
        // biome-ignore lint/a11y/useKeyWithClickEvents: the arrow keys do the same
        <div
          key={value}
          className={classNames(styles.value, position === index && styles.chosen)}
          onClick={() => onChange(position)}
        >
          {value}
        </div>
      ))}
    </div>
  );
}
