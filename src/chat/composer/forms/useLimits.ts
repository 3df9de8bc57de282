import { useEffect, useState } from "react";
import { useAccount } from "../../../models/useAccount.ts";
import { integerOption } from "../../../tdlib/integerOption.ts";

/** Numbers that are the smaller of ours and Telegram's, by the names of TDLib's options. */
export function useLimits<K extends string>(
  options: Readonly<Record<K, string>>,
  own: Readonly<Record<K, number>>,
): Readonly<Record<K, number>> {
  const { td } = useAccount();
  const [limits, setLimits] = useState(own);
  useEffect(() => {
    let isShown = true;
    for (const key of Object.keys(options) as K[]) {
      void integerOption(td, options[key]).then((most) => {
        if (isShown && most > 0) setLimits((all) => ({ ...all, [key]: Math.min(own[key], most) }));
      });
    }
    return () => {
      isShown = false;
    };
    // Both are the same for as long as the page is open.
  }, [td]);
  return limits;
}
