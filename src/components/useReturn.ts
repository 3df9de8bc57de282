import { useEffect, useEffectEvent } from "react";
import { listenToLifecycle } from "../platform/AppLifecycle.ts";

/** Whenever the user is back at this window: for what Telegram tells nobody of, such as what they did on their phone. */
export function useReturn(onReturn: () => void): void {
  const tell = useEffectEvent(onReturn);
  useEffect(() => {
    const lifecycle = listenToLifecycle((state) => {
      if (state === "resumed") tell();
    });
    return () => lifecycle.dispose();
  }, []);
}
