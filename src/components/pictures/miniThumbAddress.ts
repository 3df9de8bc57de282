import type { TdFileRef } from "../../records/TdFileRef.ts";

/** The tiny picture that came with the reference itself. */
export function miniThumbAddress(file: TdFileRef | undefined): string | undefined {
  return file?.miniThumb ? `data:image/jpeg;base64,${file.miniThumb}` : undefined;
}
