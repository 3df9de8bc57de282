/*
 * Gives a component the address of a whole video file by its id, and starts over when the id or
 * the attempt count changes.
 */
import { useEffect, useState } from "react";
import { usePictureFiles } from "../../components/pictures/PictureFiles.ts";

type VideoFile =
  { readonly state: "loading" | "failed" } | { readonly state: "here"; readonly address: string };

/** The whole file, once it is here; `retry` asks for it again. */
export function useVideoFile(fileId: number): { file: VideoFile; retry: () => void } {
  const files = usePictureFiles();
  const [file, setFile] = useState<VideoFile>({ state: "loading" });
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    let isWanted = true;
    setFile({ state: "loading" });
    void files.address(fileId).then((address) => {
      if (isWanted) setFile(address ? { state: "here", address } : { state: "failed" });
    });
    return () => {
      // An answer that arrives after the file changed or the component went away is dropped, so it
      // can't replace the newer state.
      isWanted = false;
    };
  }, [files, fileId, attempt]);
  return { file, retry: () => setAttempt((count) => count + 1) };
}
