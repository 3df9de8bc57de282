import { useLayoutEffect, useState } from "react";
import { ShownBefore } from "./ShownBefore.ts";

/**
 * For a press that turns on or off what others can turn, too: it does what its user saw that it would when they set out.
 * If somebody else did that in the meantime, it stays done.
 */
export function useToggle(isOn: boolean, turn: (isOn: boolean) => void): () => void {
  const [shown] = useState(() => new ShownBefore<boolean>());
  useLayoutEffect(() => shown.show(isOn), [shown, isOn]);
  return () => {
    const wanted = !(shown.value ?? isOn);
    if (wanted !== isOn) turn(wanted);
  };
}
