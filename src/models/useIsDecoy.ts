import { useSelector } from "../base/useSelector.ts";
import { useModels } from "./useModels.ts";

/** Whether the program is open for somebody who must find nothing in it. */
export function useIsDecoy(): boolean {
  return useSelector(useModels().appLock, (lock) => lock.decoyMode);
}
