import { type RefObject, useEffect, useState } from "react";
import { retryPause } from "../../base/timing.ts";
import { isInSight } from "./isInSight.ts";
import { type PictureFiles, usePictureFiles } from "./PictureFiles.ts";

interface Look {
  readonly isSmall?: boolean;
  /** What shows it. */
  readonly place?: RefObject<Element | null>;
}

/** The address of a TDLib file once it is here; showing a picture is what starts its download, if it is still shown then. */
export function useFileAddress(
  fileId: number | undefined,
  { isSmall, place }: Look = {},
): string | undefined {
  const files = usePictureFiles();
  const [found, setFound] = useState<{ files: PictureFiles; fileId: number; address: string }>();
  const cached = fileId ? files.cachedAddress(fileId) : undefined;
  // React drops a render in which no state changed, and with it the effects that the address would have started.
  const [known, setKnown] = useState(cached);
  if (known !== cached) setKnown(cached);
  const isMissing = cached === undefined;

  useEffect(() => {
    if (!fileId || !isMissing) return;
    const leaving = new AbortController();
    const { signal: left } = leaving;
    const wish = { left, isSmall, isInSight: () => !place || isInSight(place.current) };
    let timer: ReturnType<typeof setTimeout>;
    const load = async (attempt: number) => {
      const address = await files.address(fileId, wish);
      // The answer for a picture or an account that isn't shown any more is dropped.
      if (left.aborted) return;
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
  }, [files, fileId, isMissing, isSmall, place]);

  if (cached !== undefined) return cached;
  return found && found.fileId === fileId && found.files === files ? found.address : undefined;
}
