import { useEffect, useRef, useState } from "react";
import styles from "./SpokenText.module.css";

/** A screen reader has taken them in by then. */
const takenInMs = 2000;

export interface SpokenLine {
  readonly id: number;
  readonly text: string;
}

/** Tells screen readers each line once. One that stayed would be heard again whenever a dialog over it closes. */
export function SpokenLines({ lines }: { lines: readonly SpokenLine[] }) {
  const log = useRef<HTMLDivElement>(null);
  const [said, setSaid] = useState<readonly SpokenLine[]>();
  useEffect(() => {
    const timer = setInterval(() => {
      // What came meanwhile waits until the dialog is closed.
      if (log.current!.closest("[inert]")) return;
      clearInterval(timer);
      setSaid(lines);
    }, takenInMs);
    return () => clearInterval(timer);
  }, [lines]);
  return (
    <div ref={log} className={styles.spoken} role="log">
      {said !== lines && lines.map(({ id, text }) => <p key={id}>{text}</p>)}
    </div>
  );
}
