import { emptyList } from "../../../../base/emptyList.ts";
import { showAdaptiveMediaRoute } from "../../../../components/overlay/showAdaptiveMediaRoute.ts";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import type { ChatViewModel } from "../../../model/ChatViewModel.ts";
import type { MediaSendResult } from "../../../model/records/MediaSendResult.ts";
import type { MediaContent } from "../../../model/writing/FormContents.ts";
import type { PickedFile } from "../files/PickedFile.ts";
import type { MediaBatch } from "./MediaBatch.ts";
import { MediaSendSheet } from "./MediaSendSheet.tsx";

/** The files that were picked for the chat and neither sent nor thrown away. */
export function waitingMedia(vm: ChatViewModel): readonly MediaContent[] {
  return vm.unfinished("media").content ?? emptyList;
}

/** Lets files wait in the chat until it is opened again. */
export async function keepMedia(vm: ChatViewModel, batch: MediaBatch): Promise<void> {
  await Promise.allSettled(batch.items.map(({ file }) => file.path()));
  store(vm, batch, batch.content);
  batch.leaveFiles();
  batch.dispose();
}

function store(vm: ChatViewModel, batch: MediaBatch, content: MediaContent | undefined): void {
  const others = waitingMedia(vm).filter(({ id }) => id !== batch.id);
  const all = content ? [...others, content] : others;
  vm.unfinished("media").keep(all.length > 0 ? all : undefined);
}

/** What the user looks through in each chat. */
const open = new WeakMap<ChatViewModel, MediaBatch>();

/** Files that come right behind others go out together with them, in their order. */
export function addToOpenSheet(vm: ChatViewModel, files: readonly PickedFile[]): boolean {
  const batch = open.get(vm);
  if (!batch || batch.isWritten) return false;
  batch.add(files);
  return true;
}

/** Lets the user look through files and sends them. What is neither sent nor thrown away waits for them in the chat. */
export function openMediaSendSheet(vm: ChatViewModel, batch: MediaBatch): Promise<void> {
  // The user went elsewhere while they were chosen.
  if (vm.isDisposed) return keepMedia(vm, batch);
  const release = vm.occupy();
  const keep = () => store(vm, batch, batch.content);
  const listener = batch.addListener(keep);
  keep();
  open.set(vm, batch);
  return vm.unfinished("media").use(async () => {
    try {
      let isDiscarded = false;
      const result = await showAdaptiveMediaRoute<MediaSendResult>(
        (close) => {
          const discard = () => {
            isDiscarded = true;
            close();
          };
          return <MediaSendSheet vm={vm} batch={batch} onSend={close} onDiscard={discard} />;
        },
        AppStrings.t("composerSend"),
        // The files were meant for this chat: over another one they could seem to go there.
        vm.resources,
      ).finally(() => open.get(vm) === batch && open.delete(vm));
      if (!result && !isDiscarded) {
        await keepMedia(vm, batch);
        return;
      }
      listener.dispose();
      const sending = result && vm.sendMediaBundle(result);
      store(vm, batch, undefined);
      if (result) batch.leaveFiles();
      await sending;
    } finally {
      listener.dispose();
      release();
      batch.dispose();
    }
  });
}
