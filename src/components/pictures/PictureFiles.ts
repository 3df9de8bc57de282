import { createContext, useContext } from "react";
import type { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";

/** Where pictures come from: the files of the account that they belong to. */
export type PictureFiles = Pick<TdFileCenter, "address" | "cachedAddress" | "progress">;

export const PictureFilesContext = createContext<PictureFiles | null>(null);

export function usePictureFiles(): PictureFiles {
  const files = useContext(PictureFilesContext);
  if (!files) throw new Error("There are no files around this view");
  return files;
}
