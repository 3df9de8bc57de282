import { type RefObject, useEffect, useState } from "react";
import { isInSight } from "../../components/pictures/isInSight.ts";
import { usePictureFiles } from "../../components/pictures/PictureFiles.ts";

interface PictureAddress {
  readonly address?: string;
  /** The download stopped or was refused. */
  readonly hasFailed: boolean;
}

/**
 * The address of a picture's file once it is here, or that it doesn't come. Each `attempt` asks anew. What isn't wanted yet
 * is only found if it is here already.
 */
export function usePictureAddress(
  fileId: number,
  place: RefObject<Element | null>,
  attempt: number,
  isWanted: boolean,
): PictureAddress {
  const files = usePictureFiles();
  const [result, setResult] = useState<{ address?: string }>();
  const cached = files.cachedAddress(fileId);
  useEffect(() => {
    if (!isWanted) return;
    const leaving = new AbortController();
    const { signal: left } = leaving;
    setResult(undefined);
    const finding = files.address(fileId, { left, isInSight: () => isInSight(place.current) });
    void finding.then((address) => !left.aborted && setResult({ address }));
    return () => leaving.abort();
  }, [files, fileId, place, attempt, isWanted]);
  const address = cached ?? result?.address;
  return { address, hasFailed: result !== undefined && address === undefined };
}
