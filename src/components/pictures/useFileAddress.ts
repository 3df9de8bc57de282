import { useEffect, useState } from "react";
import { type PictureFiles, usePictureFiles } from "./PictureFiles.ts";

/** The address of a TDLib file once it is here; showing a picture is what starts its download. */
export function useFileAddress(fileId: number | undefined): string | undefined {
  const files = usePictureFiles();
  const [found, setFound] = useState<{ files: PictureFiles; fileId: number; address: string }>();
  const cached = fileId ? files.cachedAddress(fileId) : undefined;
  const isMissing = cached === undefined;

  useEffect(() => {
    if (!fileId || !isMissing) return;
    let isWanted = true;
    void files.address(fileId).then((address) => {
      // The answer for a picture or an account that isn't shown any more is dropped.
      if (isWanted && address !== undefined) setFound({ files, fileId, address });
    });
    return () => {
      isWanted = false;
    };
  }, [files, fileId, isMissing]);

  if (cached !== undefined) return cached;
  return found && found.fileId === fileId && found.files === files ? found.address : undefined;
}
