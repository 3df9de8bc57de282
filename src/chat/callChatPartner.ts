import { showToast } from "../components/overlay/showToast.ts";
import { startCall } from "../media/calls/startCall.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";

export function callChatPartner({ peerUserId }: ChatViewModel, isVideo: boolean): void {
  if (peerUserId === undefined) showToast("chatContactCallsOnly");
  else startCall(peerUserId, { isVideo });
}
