/*
 * Compares a file's update with the messages in the window's `sending` set and gives those that
 * use the file a new record with the uploaded share, from 0 to 1.
 */
import type { file as TdFile } from "../../../../protocol/generated/td.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Shows in a message on its way how much of its file has left. Costs nothing while none is. */
export function applyUploadProgress(state: ConversationState, file: TdFile): void {
  if (state.window.sending.size === 0) return;
  const { id } = file;
  const uploadProgress = progressOf(file);
  // Replacing a record adds its id to this set again, which doesn't prolong the loop. A message
  // without the file is returned as it is, so `change` gives false.
  for (const messageId of state.window.sending) {
    const isChanged = state.window.change(messageId, (message) =>
      usesFile(message, id) ? { ...message, uploadProgress } : message,
    );
    if (isChanged) state.notifySoon();
  }
}

/**
 * With 250 of 1000 bytes uploaded it gives 0.25. Without an active upload or a known size there is
 * no share, which also avoids dividing by 0.
 */
function progressOf({ remote, expected_size, size }: TdFile): number | undefined {
  const total = expected_size || size;
  return remote.is_uploading_active && total > 0 ? Math.min(1, remote.uploaded_size / total) : undefined;
}

function usesFile({ video, image, document, music, voice }: ChatMessage, id: number): boolean {
  return [video, image, image?.thumbnail, document?.file, music?.file, voice?.file].some(
    (file) => file?.id === id,
  );
}
