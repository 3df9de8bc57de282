/*
 * Turns a file id into a state that a component can draw, by asking the file center for the path
 * in an effect.
 */
import { useEffect, useState } from "react";
import { fileAddress } from "../../platform/fileAddress.ts";
import { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";

type VideoFile =
  { readonly state: "loading" | "failed" } | { readonly state: "here"; readonly address: string };

/** The whole file, once it is here; `retry` asks for it again. */
export function useVideoFile(fileId: number): { file: VideoFile; retry: () => void } {
  const [file, setFile] = useState<VideoFile>({ state: "loading" });
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    // Belongs to one run of the effect. Once cleanup clears it, a late path for an earlier file or
    // attempt can't replace the newer state.
    let isWanted = true;
    setFile({ state: "loading" });
    void TdFileCenter.shared.path(fileId).then((path) => {
      if (isWanted) setFile(path ? { state: "here", address: fileAddress(path) } : { state: "failed" });
    });
    return () => {
      isWanted = false;
    };
  }, [fileId, attempt]);
  return { file, retry: () => setAttempt((count) => count + 1) };
}
