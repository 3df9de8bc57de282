import { useEffect, useState } from "react";
import type { TdFileProgress } from "../../tdlib/files/TdFileProgress.ts";
import { usePictureFiles } from "./PictureFiles.ts";

const redrawMs = 120;

/** The file's download while it is watched; changes come at most every 120 ms. */
export function useDownloadProgress(fileId: number | undefined): TdFileProgress | undefined {
  const files = usePictureFiles();
  const [progress, setProgress] = useState<TdFileProgress>();

  useEffect(() => {
    setProgress(undefined);
    if (!fileId) return;
    let timer = 0;
    let shownAt = Number.NEGATIVE_INFINITY;
    const subscription = files.progress(fileId).listen((next) => {
      clearTimeout(timer);
      // The finished file shows itself, unless it is no picture: then nothing else comes.
      if (next.isCompleted) {
        setProgress(undefined);
        return;
      }
      const show = () => {
        shownAt = performance.now();
        setProgress(next);
      };
      const wait = shownAt + redrawMs - performance.now();
      // The last of several quick events must show too: it may say that the download stopped.
      if (wait <= 0) show();
      else timer = window.setTimeout(show, wait);
    });
    return () => {
      clearTimeout(timer);
      subscription.dispose();
    };
  }, [files, fileId]);
  return progress;
}
