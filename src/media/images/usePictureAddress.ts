import { useEffect, useState } from "react";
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
export function usePictureAddress(fileId: number, attempt: number, isWanted: boolean): PictureAddress {
  const files = usePictureFiles();
  const [result, setResult] = useState<{ address?: string }>();
  const cached = files.cachedAddress(fileId);
  useEffect(() => {
    if (!isWanted) return;
    let isOpen = true;
    setResult(undefined);
    void files.address(fileId).then((address) => isOpen && setResult({ address }));
    return () => {
      isOpen = false;
    };
  }, [files, fileId, attempt, isWanted]);
  const address = cached ?? result?.address;
  return { address, hasFailed: result !== undefined && address === undefined };
}
