/*
 * Starts a voice or video call with the chat's peer without waiting for it, or shows a toast if
 * there is no `peerUserId`.
 */
import { showToast } from "../components/overlay/showToast.ts";
import type { AppModels } from "../models/AppModels.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";

export function callChatPartner(
  { peerUserId }: ChatViewModel,
  calls: AppModels["calls"],
  isVideo: boolean,
): void {
  if (peerUserId === undefined) showToast("chatContactCallsOnly");
  else void calls.startCall(peerUserId, { isVideo });
}
