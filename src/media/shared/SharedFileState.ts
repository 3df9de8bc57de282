import type { file, message } from "../../../protocol/generated/td.ts";

/** How much of a file is on this device; sizes in bytes. */
export interface SharedFileState {
  readonly downloadedSize: number;
  readonly totalSize: number;
  readonly isCompleted: boolean;
  readonly isDownloading: boolean;
}

export const SharedFileState = {
  of({ expected_size, size, local }: file): SharedFileState {
    const totalSize = expected_size || size;
    const { is_downloading_completed: isCompleted, is_downloading_active: isDownloading } = local;
    const received = Math.max(local.downloaded_prefix_size, local.downloaded_size);
    return { downloadedSize: isCompleted ? totalSize : received, totalSize, isCompleted, isDownloading };
  },

  /** The file of a document or video, as TDLib sends it with the message. */
  fileOf({ content }: message): file | undefined {
    if (content["@type"] === "messageDocument") return content.document.document;
    return content["@type"] === "messageVideo" ? content.video.video : undefined;
  },
};
