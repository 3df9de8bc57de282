import { useSelector } from "../../base/useSelector.ts";
import { AppLockController } from "./AppLockController.ts";

/** Whether the program is open for somebody who must find nothing in it. */
export function useIsDecoy(): boolean {
  return useSelector(AppLockController.shared, (lock) => lock.decoyMode);
}
