import { useVirtualizer } from "@tanstack/react-virtual";
import { useRef } from "react";
import { createRoot } from "react-dom/client";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { PhotoAvatar } from "../../src/components/pictures/PhotoAvatar.tsx";
import { type PictureFiles, PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { ScaledRoot } from "../../src/theme/root/ScaledRoot.tsx";
import { ThemeController } from "../../src/theme/ThemeController.ts";

const count = 1000;
const rowHeight = 64;
const side = 160;

const photos = await drawPhotos();
const arrived = new Set<number>();

/** Each photo takes a moment to arrive the first time, as a small download does. */
const files: PictureFiles = {
  cachedAddress: (fileId) => (arrived.has(fileId) ? photos[fileId - 1] : undefined),
  address: (fileId) =>
    new Promise((resolve) =>
      setTimeout(() => {
        arrived.add(fileId);
        resolve(photos[fileId - 1]);
      }, 30),
    ),
  progress: () => new Broadcast(),
};

async function drawPhotos(): Promise<string[]> {
  const canvas = new OffscreenCanvas(side, side);
  const context = canvas.getContext("2d")!;
  const addresses: string[] = [];
  for (let photo = 0; photo < count; photo++) {
    for (let spot = 0; spot < 30; spot++) {
      context.fillStyle = `hsl(${(photo * 37 + spot * 11) % 360} 70% ${30 + ((photo + spot * 7) % 50)}%)`;
      context.fillRect((spot * 53) % side, (spot * 97 + photo) % side, 60, 60);
    }
    addresses.push(URL.createObjectURL(await canvas.convertToBlob({ type: "image/jpeg", quality: 0.85 })));
  }
  return addresses;
}

function List() {
  const scroller = useRef<HTMLDivElement>(null);
  const rows = useVirtualizer({
    count,
    estimateSize: () => rowHeight,
    getScrollElement: () => scroller.current,
    overscan: 4,
  });
  return (
    <div ref={scroller} id="scroller" style={{ height: "100%", overflow: "auto" }}>
      <div style={{ position: "relative", height: rows.getTotalSize() }}>
        {rows.getVirtualItems().map(({ index, start }) => (
          <div
            key={index}
            style={{
              position: "absolute",
              top: start,
              display: "flex",
              gap: 12,
              padding: 8,
              alignItems: "center",
            }}
          >
            <PhotoAvatar title={`Chat ${index}`} photo={{ id: index + 1 }} isOnline={index % 5 === 0} />
            Chat {index}
          </div>
        ))}
      </div>
    </div>
  );
}

/** Scrolls from one end to the other; gives the time between frames, and what kept the page busy for long. */
async function scroll(isDown: boolean): Promise<{ frames: number[]; tasks: number[] }> {
  const tasks: number[] = [];
  const observer = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) tasks.push(duration);
  });
  observer.observe({ type: "longtask" });
  const scroller = document.getElementById("scroller")!;
  const length = scroller.scrollHeight - scroller.clientHeight;
  const frames: number[] = [];
  let last = await nextFrame();
  for (let moved = 0; moved <= length; moved += 120) {
    scroller.scrollTop = isDown ? moved : length - moved;
    const now = await nextFrame();
    frames.push(now - last);
    last = now;
  }
  observer.disconnect();
  return { frames, tasks };
}

function nextFrame(): Promise<number> {
  return new Promise((resolve) => requestAnimationFrame(() => resolve(performance.now())));
}

const handles = { scroll };
export type Handles = typeof handles;
Object.assign(window, { handles });

createRoot(document.getElementById("root")!).render(
  <PictureFilesContext value={files}>
    <ScaledRoot theme={new ThemeController(new SnapshotPreferences())}>
      <List />
    </ScaledRoot>
  </PictureFilesContext>,
);
