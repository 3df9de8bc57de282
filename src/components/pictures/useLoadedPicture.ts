import { useEffect, useReducer, useRef } from "react";
import { loadedPictures } from "./LoadedPictures.ts";

/** Of several versions of one picture, the best first, the one that can be shown without a gap now. */
export function useLoadedPicture(...versions: (string | undefined)[]): string | undefined {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const seen = useRef<string | undefined>(undefined);
  const best = versions.findIndex(
    (address) => address !== undefined && (address === seen.current || loadedPictures.has(address)),
  );
  const shown = versions[best];
  const better = versions.slice(0, best < 0 ? undefined : best).filter((address) => address !== undefined);
  const wanted = better.join("\n");

  useEffect(() => {
    seen.current = shown;
  }, [shown]);
  useEffect(() => {
    if (wanted === "") return;
    let isWanted = true;
    for (const address of wanted.split("\n")) {
      void loadedPictures.load(address).then((isShowable) => {
        if (!isWanted || !isShowable) return;
        redraw();
      });
    }
    return () => {
      isWanted = false;
    };
  }, [wanted]);
  return shown;
}
