import { useEffect, useReducer, useRef } from "react";
import { loadedPictures } from "./LoadedPictures.ts";
import { type PictureFiles, usePictureFiles } from "./PictureFiles.ts";

/**
 * Of several versions of one picture, the best first, the one that can be shown without a gap now. What was shown of any
 * of its files stays until then, even if it has moved.
 */
export function useLoadedPicture(
  fileIds: readonly number[],
  versions: readonly (string | undefined)[],
): string | undefined {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const files = usePictureFiles();
  const seen = useRef<{ files?: PictureFiles; fileId: number; address?: string }>({ fileId: 0 });
  const [fileId = 0] = fileIds;
  const isSame = seen.current.files === files && fileIds.includes(seen.current.fileId);
  const best = versions.findIndex(
    (address) => address !== undefined && (address === seen.current.address || loadedPictures.has(address)),
  );
  const shown = versions[best] ?? (isSame ? seen.current.address : undefined);
  const better = versions.slice(0, best < 0 ? undefined : best).filter((address) => address !== undefined);
  const wanted = better.join("\n");

  useEffect(() => {
    seen.current = { files, fileId, address: shown };
  }, [files, fileId, shown]);
  useEffect(() => {
    if (wanted === "") return;
    let isWanted = true;
    const show = (address: string) => {
      if (!isWanted) return;
      // Others may take its place among the loaded ones before it is drawn.
      seen.current.address = address;
      redraw();
    };
    const load = async (address: string) => {
      if (await loadedPictures.load(address)) return show(address);
      // Its file may have been deleted: whoever asks for it gets it anew.
      const id = fileIds.find((one) => files.cachedAddress(one) === address);
      const again = id && isWanted && (await files.address(id));
      if (again && (await loadedPictures.load(again))) show(again);
    };
    for (const address of wanted.split("\n")) void load(address);
    return () => {
      isWanted = false;
    };
  }, [wanted]);
  return shown;
}
