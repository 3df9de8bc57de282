import { useEffect, useState } from "react";
import { PhotoWorker } from "../photos/PhotoWorker.ts";

interface DrawnPhoto {
  readonly address?: string;
  readonly hasFailed?: boolean;
}

/** A smaller copy of a picture, in a format that the browser shows. */
export function useDrawnPhoto(source: string | undefined, longestSide: number): DrawnPhoto {
  const [photo, setPhoto] = useState<DrawnPhoto>({});
  useEffect(() => {
    if (!source) return;
    const end = new AbortController();
    let address = "";
    PhotoWorker.shared.draw({ source, longestSide, quality: 0.8 }, end.signal).then(
      ({ drawn }) => {
        if (end.signal.aborted) return;
        address = URL.createObjectURL(drawn!);
        setPhoto({ address });
      },
      () => end.signal.aborted || setPhoto({ hasFailed: true }),
    );
    return () => {
      end.abort();
      URL.revokeObjectURL(address);
    };
  }, [source, longestSide]);
  return photo;
}
