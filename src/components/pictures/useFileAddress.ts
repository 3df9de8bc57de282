import { useEffect, useState } from "react";
import { retryPause } from "../../base/timing.ts";
import { type PictureFiles, usePictureFiles } from "./PictureFiles.ts";

/** The address of a TDLib file once it is here; showing a picture is what starts its download. */
export function useFileAddress(fileId: number | undefined): string | undefined {
  const files = usePictureFiles();
  const [found, setFound] = useState<{ files: PictureFiles; fileId: number; address: string }>();
  const cached = fileId ? files.cachedAddress(fileId) : undefined;
  const isMissing = cached === undefined;

  useEffect(() => {
    if (!fileId || !isMissing) return;
    const leaving = new AbortController();
    let timer: ReturnType<typeof setTimeout>;
    const load = async (attempt: number) => {
      const address = await files.address(fileId, leaving.signal);
      // The answer for a picture or an account that isn't shown any more is dropped.
      if (leaving.signal.aborted) return;
      if (address !== undefined) return setFound({ files, fileId, address });
      // Nobody can press anything on a picture that didn't come.
      const pause = retryPause(attempt);
      if (pause !== undefined) timer = setTimeout(() => void load(attempt + 1), pause);
    };
    void load(0);
    return () => {
      leaving.abort();
      clearTimeout(timer);
    };
  }, [files, fileId, isMissing]);

  if (cached !== undefined) return cached;
  return found && found.fileId === fileId && found.files === files ? found.address : undefined;
}
