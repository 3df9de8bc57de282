import { useEffect, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { openChatMemory } from "../../chat/screen/state/OpenChatMemory.ts";
import { useAccount } from "../../models/useAccount.ts";
import { appNavigator } from "../../navigation/Navigator.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import { preloadPage } from "../../navigation/pageViews.ts";
import type { MainViewState } from "./MainViewState.ts";
import styles from "./Rehearsal.module.css";

/** Milliseconds in which it is drawn, and measures what it drew. */
const duration = 300;

let isOver = false;

/**
 * Builds a chat once where nobody sees it, as soon as there is nothing else to do: the browser is slow with code and styles
 * that it has never used, and the first chat that somebody opens would wait for that.
 */
export function Rehearsal({ state }: { state: MainViewState }) {
  const { td } = useAccount();
  const isChatOpen = useSelector(state, (main) => main.openChat !== null);
  const isCovered = useSelector(appNavigator, (app) => app.canPop);
  const [isOn, setIsOn] = useState(false);
  useEffect(() => {
    const start = requestIdleCallback(async () => {
      if (isOver || openChatMemory(td).hasDrawn) return;
      isOver = true;
      await preloadPage("chatRehearsal");
      setIsOn(true);
    });
    return () => cancelIdleCallback(start);
  }, [td]);
  useEffect(() => {
    if (!isOn) return;
    const end = setTimeout(() => setIsOn(false), duration);
    return () => clearTimeout(end);
  }, [isOn]);
  return (
    isOn &&
    !isChatOpen &&
    !isCovered && (
      <div className={styles.rehearsal} inert aria-hidden>
        <PageContent page={pageRef("chatRehearsal", {})} />
      </div>
    )
  );
}
