import { useEffect, useState } from "react";
import { type PictureFiles, usePictureFiles } from "./PictureFiles.ts";

/** Before a picture that didn't come is asked for again: nobody can press anything on it. */
const pausesMs = [2_000, 6_000, 20_000, 60_000];

/** The address of a TDLib file once it is here; showing a picture is what starts its download. */
export function useFileAddress(fileId: number | undefined): string | undefined {
  const files = usePictureFiles();
  const [found, setFound] = useState<{ files: PictureFiles; fileId: number; address: string }>();
  const cached = fileId ? files.cachedAddress(fileId) : undefined;
  const isMissing = cached === undefined;

  useEffect(() => {
    if (!fileId || !isMissing) return;
    let isWanted = true;
    let timer: ReturnType<typeof setTimeout>;
    const load = async (attempt: number) => {
      const address = await files.address(fileId);
      // The answer for a picture or an account that isn't shown any more is dropped.
      if (!isWanted) return;
      if (address !== undefined) setFound({ files, fileId, address });
      else if (attempt < pausesMs.length) timer = setTimeout(() => void load(attempt + 1), pausesMs[attempt]);
    };
    void load(0);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [files, fileId, isMissing]);

  if (cached !== undefined) return cached;
  return found && found.fileId === fileId && found.files === files ? found.address : undefined;
}
