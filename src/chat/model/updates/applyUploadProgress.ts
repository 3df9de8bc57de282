import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Shows in a message on its way how much of its file has left. Costs nothing while none is. */
export function applyUploadProgress(state: ConversationState, file: TdObject | undefined): void {
  if (!file || state.window.sending.size === 0) return;
  const id = TdJson.integer(file, "id") ?? 0;
  if (id <= 0) return;
  const uploadProgress = progressOf(file);
  for (const messageId of state.window.sending) {
    const isChanged = state.window.change(messageId, (message) =>
      usesFile(message, id) ? { ...message, uploadProgress } : message,
    );
    if (isChanged) state.notifySoon();
  }
}

function progressOf(file: TdObject): number | undefined {
  const remote = TdJson.obj(file, "remote") ?? {};
  const total = TdJson.integer(file, "expected_size") || TdJson.integer(file, "size") || 0;
  if (!TdJson.boolean(remote, "is_uploading_active") || total <= 0) return undefined;
  return Math.min(1, (TdJson.integer(remote, "uploaded_size") ?? 0) / total);
}

function usesFile({ video, image, document, music, voice }: ChatMessage, id: number): boolean {
  return [video, image, image?.thumbnail, document?.file, music?.file, voice?.file].some(
    (file) => file?.id === id,
  );
}
