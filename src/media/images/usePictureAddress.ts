import { useEffect, useState } from "react";
import { usePictureFiles } from "../../components/pictures/PictureFiles.ts";

interface PictureAddress {
  readonly address?: string;
  /** The download stopped or was refused. */
  readonly hasFailed: boolean;
}

/** The address of a picture's file once it is here, or that it doesn't come. Each `attempt` asks anew. */
export function usePictureAddress(fileId: number, attempt: number): PictureAddress {
  const files = usePictureFiles();
  const [result, setResult] = useState<{ address?: string }>();
  const cached = files.cachedAddress(fileId);
  useEffect(() => {
    let isWanted = true;
    setResult(undefined);
    void files.address(fileId).then((address) => isWanted && setResult({ address }));
    return () => {
      isWanted = false;
    };
  }, [files, fileId, attempt]);
  const address = cached ?? result?.address;
  return { address, hasFailed: result !== undefined && address === undefined };
}
