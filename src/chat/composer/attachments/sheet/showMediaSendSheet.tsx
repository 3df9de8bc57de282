import { showAdaptiveMediaRoute } from "../../../../components/overlay/showAdaptiveMediaRoute.ts";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import type { ChatViewModel } from "../../../model/ChatViewModel.ts";
import type { MediaSendResult } from "../../../model/records/MediaSendResult.ts";
import { type BatchItem, MediaBatch } from "./MediaBatch.ts";
import { MediaSendSheet } from "./MediaSendSheet.tsx";

/** Lets the user look through files before they are sent; undefined when they think better of it. */
export async function showMediaSendSheet(
  vm: ChatViewModel,
  items: readonly BatchItem[],
): Promise<MediaSendResult | undefined> {
  const batch = new MediaBatch(items);
  const release = vm.hold();
  try {
    return await showAdaptiveMediaRoute<MediaSendResult>((close) => {
      // The files were meant for this chat: over another one they could seem to go there.
      vm.resources.addCallback(close);
      return <MediaSendSheet vm={vm} batch={batch} onClose={close} />;
    }, AppStrings.t("composerSend"));
  } finally {
    release();
    batch.dispose();
  }
}
