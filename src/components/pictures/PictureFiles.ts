import { createContext, useContext } from "react";
import type { BroadcastView } from "../../base/Broadcast.ts";
import { fileAddress } from "../../platform/fileAddress.ts";
import { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";
import type { TdFileProgress } from "../../tdlib/files/TdFileProgress.ts";
import { TdClient } from "../../tdlib/TdClient.ts";

/** Where pictures come from. File ids mean something only within one account slot. */
export interface PictureFiles {
  readonly slot: number;
  /** The address of a file that is here already. */
  cachedAddress(fileId: number): string | undefined;
  /** Downloads the file if need be; undefined when it can't be had. */
  address(fileId: number): Promise<string | undefined>;
  progress(fileId: number): BroadcastView<TdFileProgress>;
}

const tdlibFiles: PictureFiles = {
  get slot() {
    return TdClient.shared.activeSlot;
  },
  cachedAddress(fileId) {
    const path = TdFileCenter.shared.cachedPath(fileId);
    return path === undefined ? undefined : fileAddress(path);
  },
  async address(fileId) {
    const path = await TdFileCenter.shared.path(fileId);
    return path === undefined ? undefined : fileAddress(path);
  },
  progress: (fileId) => TdFileCenter.shared.progress(fileId),
};

/** Tests and samples put their own pictures here. */
export const PictureFilesContext = createContext<PictureFiles>(tdlibFiles);

export function usePictureFiles(): PictureFiles {
  return useContext(PictureFilesContext);
}
