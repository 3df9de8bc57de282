import { useEffect, useState } from "react";
import { openChatMemory } from "../../chat/screen/state/OpenChatMemory.ts";
import { useAccount } from "../../models/useAccount.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import styles from "./Rehearsal.module.css";

/** Milliseconds in which it is drawn, and measures what it drew. */
const duration = 300;

let isOver = false;

/**
 * Builds a chat once where nobody sees it, as soon as there is nothing else to do: the browser is slow with code and styles
 * that it has never used, and the first chat that somebody opens would wait for that.
 */
export function Rehearsal() {
  const { td } = useAccount();
  const [isOn, setIsOn] = useState(false);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const start = requestIdleCallback(() => {
      if (isOver || openChatMemory(td).hasDrawn) return;
      isOver = true;
      setIsOn(true);
      timer = setTimeout(() => setIsOn(false), duration);
    });
    return () => {
      cancelIdleCallback(start);
      clearTimeout(timer);
    };
  }, [td]);
  return (
    isOn && (
      <div className={styles.rehearsal} inert aria-hidden>
        <PageContent page={pageRef("chatRehearsal", {})} />
      </div>
    )
  );
}
