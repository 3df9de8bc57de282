import { type MouseEvent, useRef } from "react";
import { useL10n } from "../../l10n/useL10n.ts";
import styles from "./TurnAreas.module.css";

/** A press that lasts longer only holds the story. */
const tapMs = 300;

interface TurnAreasProps {
  onTurn: (step: number) => void;
  onHold: (isHeld: boolean) => void;
}

/** Lies over a story: a tap at the left goes back, elsewhere on; as long as it is pressed, time stands still. */
export function TurnAreas({ onTurn, onHold }: TurnAreasProps) {
  const { l10n } = useL10n();
  const pressedAt = useRef(0);
  const release = () => onHold(false);
  const area = (step: number) => ({
    type: "button" as const,
    onPointerDown: ({ timeStamp, button }: { timeStamp: number; button: number }) => {
      if (button !== 0) return;
      pressedAt.current = timeStamp;
      onHold(true);
    },
    onPointerUp: release,
    onPointerCancel: release,
    onPointerLeave: release,
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
    onClick: ({ timeStamp, detail }: MouseEvent) => {
      const isByKeyboard = detail === 0;
      if (isByKeyboard || timeStamp - pressedAt.current < tapMs) onTurn(step);
    },
  });
  return (
    <div className={styles.areas}>
      <button {...area(-1)} className={styles.back} aria-label={l10n("storyPrevious")} />
      <button {...area(1)} className={styles.on} aria-label={l10n("storyNext")} />
    </div>
  );
}
