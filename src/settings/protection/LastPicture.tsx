import { useLayoutEffect, useRef } from "react";
import { whenWiped } from "../../base/whenWiped.ts";
import styles from "./LastPicture.module.css";

/**
 * The browser keeps the last picture of a window that is minimised, and shows it again until the page has drawn a new one. A
 * hidden page draws nothing. But a canvas may have pictures of its own, and then also changes the one that was kept.
 */
export function LastPicture({ isCovered }: { isCovered: boolean }) {
  const home = useRef<HTMLDivElement>(null);
  const cover = useRef<CanvasRenderingContext2D>(null);
  useLayoutEffect(() => {
    if (isCovered) {
      cover.current?.fillRect(0, 0, 1, 1);
      return;
    }
    const renew = () => {
      const canvas = document.createElement("canvas");
      canvas.width = 1;
      canvas.height = 1;
      home.current?.replaceChildren(canvas);
      // Else its pictures wait for the page's.
      cover.current = canvas.getContext("2d", { desynchronized: true })!;
      cover.current.clearRect(0, 0, 1, 1);
      cover.current.fillStyle = getComputedStyle(canvas).color;
      // Then it shows nothing any more.
      whenWiped(canvas, renew);
    };
    renew();
  }, [isCovered]);
  return <div ref={home} className={styles.home} />;
}
