import { showToast } from "../../components/overlay/showToast.ts";

/** Calls a user. There is no engine for calls yet, and this says so. */
export function startCall(_userId: number, _options: { readonly isVideo: boolean }): void {
  showToast("chatButtonUnsupported");
}
