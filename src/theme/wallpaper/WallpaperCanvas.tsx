import { useLayoutEffect, useRef } from "react";
import { DisposableStore } from "../../base/Disposable.ts";
import { watchSize } from "../../base/watchSize.ts";
import { whenWiped } from "../../base/whenWiped.ts";
import { brightnessAt, listenToBrightnessAt } from "../colors/brightness.ts";
import type { ChatWallpaper } from "./ChatWallpapers.ts";
import { paintWallpaper } from "./paintWallpaper.ts";

/** Soft colours look the same when a quarter of the pixels are stretched, and cost a sixteenth. */
const resolution = 0.25;

/** The wallpaper over the whole of its parent; painted anew only when it, its size or the brightness changes. */
export function WallpaperCanvas({ wallpaper, className }: { wallpaper: ChatWallpaper; className?: string }) {
  const canvasRef = useRef<HTMLCanvasElement>(null);

  useLayoutEffect(() => {
    const canvas = canvasRef.current!;
    const paint = () => {
      canvas.width = Math.ceil(canvas.clientWidth * resolution);
      canvas.height = Math.ceil(canvas.clientHeight * resolution);
      const context = canvas.getContext("2d");
      if (!context || canvas.width === 0 || canvas.height === 0) return;
      paintWallpaper(context, canvas.width, canvas.height, wallpaper, brightnessAt(canvas));
    };
    const watching = new DisposableStore();
    watching.add(watchSize(canvas, paint));
    watching.add(listenToBrightnessAt(canvas, paint));
    watching.add(whenWiped(canvas, paint));
    return () => watching.dispose();
  }, [wallpaper]);

  return <canvas ref={canvasRef} className={className} aria-hidden />;
}
