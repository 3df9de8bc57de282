/** Whether the app is open for somebody who must find nothing in it. */
export function useIsDecoy(): boolean {
  return false;
}
