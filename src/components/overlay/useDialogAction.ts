import { useRef, useState } from "react";
import { showFailure } from "./showFailure.ts";

/**
 * For what a dialog is there to do: it closes once that worked, and stays as it is when it didn't. `act` says what
 * went wrong.
 */
export function useDialogAction<T>(act: (value: T) => Promise<boolean>, onDone: () => void) {
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);
  const run = async (value: T) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    try {
      if (await act(value)) onDone();
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  };
  return { isBusy, run: (value: T) => void run(value).catch(showFailure) };
}
