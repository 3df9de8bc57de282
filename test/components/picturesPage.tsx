import { type ReactNode, useState } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { PhotoAvatar } from "../../src/components/pictures/PhotoAvatar.tsx";
import { type PictureFiles, PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import { TDImage } from "../../src/components/pictures/TDImage.tsx";
import { Pressable } from "../../src/components/pressable/Pressable.tsx";
import "../../src/components/pressable/keepForeignPresses.ts";
import { PictureRow } from "../../src/components/rows/PictureRow.tsx";
import { VirtualRows } from "../../src/components/rows/VirtualRows.tsx";
import type { TdFileRef } from "../../src/records/TdFileRef.ts";
import { TdFileProgress } from "../../src/tdlib/files/TdFileProgress.ts";
import "../../src/theme/theme.css";

/** An account's files, which arrive when the test says so. */
class Files implements PictureFiles {
  readonly asked: number[] = [];
  readonly cached = new Map<number, string>();
  readonly progresses = new Map<number, Broadcast<TdFileProgress>>();
  private readonly waiting = new Map<number, (address: string | undefined) => void>();

  cachedAddress(fileId: number) {
    return this.cached.get(fileId);
  }

  address(fileId: number) {
    this.asked.push(fileId);
    return new Promise<string | undefined>((resolve) => this.waiting.set(fileId, resolve));
  }

  progress(fileId: number) {
    const progress = this.progresses.get(fileId) ?? new Broadcast<TdFileProgress>();
    this.progresses.set(fileId, progress);
    return progress;
  }

  fail(fileId: number): void {
    this.waiting.get(fileId)?.(undefined);
  }

  /** A square of one colour, or a file that is no picture. */
  arrive(fileId: number, color: string | null): void {
    this.waiting.get(fileId)?.(color ? square(color) : "data:image/png;base64,AAAA");
  }
}

function square(color: string, side = 8): string {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = side;
  const context = canvas.getContext("2d")!;
  context.fillStyle = color;
  context.fillRect(0, 0, side, side);
  return canvas.toDataURL();
}

const [files, others] = [new Files(), new Files()];
let shown = files;
const root = createRoot(document.getElementById("root")!);

function show(view: ReactNode): void {
  flushSync(() =>
    root.render(
      <PictureFilesContext value={shown}>
        <div data-theme="light" style={{ width: 100, height: 100 }}>
          {view}
        </div>
      </PictureFilesContext>,
    ),
  );
}

/** Somebody in a list, with their photo. */
function Row({ id, onTap }: { id: number; onTap: () => void }) {
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  return (
    <div ref={setScroller} style={{ height: 100, overflow: "auto" }}>
      <VirtualRows
        scroller={scroller}
        count={1}
        rowHeight={60}
        keyAt={() => id}
        onOpen={onTap}
        label="People"
      >
        {() => (
          <PictureRow padding="0" onTap={onTap}>
            <PhotoAvatar title="Ada" photo={{ id }} size={60} />
          </PictureRow>
        )}
      </VirtualRows>
    </div>
  );
}

const taps: number[] = [];

/** What the test reaches from outside. */
const handles = {
  files,
  others,
  switchAccount: () => {
    shown = others;
  },
  square,
  showAvatar: (photo: TdFileRef | undefined, title = "Ada") =>
    show(<PhotoAvatar title={title} photo={photo} />),
  showImage: (image: TdFileRef | undefined, showProgress = false) =>
    show(<TDImage image={image} showProgress={showProgress} />),
  /** Pictures of four megapixels, whose files are here. */
  showLargeImages: (count: number) => {
    const ids = Array.from({ length: count }, (_, index) => index + 1);
    for (const id of ids) files.cached.set(id, square(`rgb(0 0 ${id})`, 2000));
    show(ids.map((id) => <TDImage key={id} image={{ id }} />));
  },
  taps,
  showTile: (id: number) =>
    show(
      <Pressable key={id} onTap={() => taps.push(id)} style={{ width: 60, height: 60 }}>
        <TDImage image={{ id, miniThumb: square("#00f").split(",")[1]! }} />
      </Pressable>,
    ),
  showRow: (id: number) => show(<Row onTap={() => taps.push(id)} id={id} />),
  download: (fileId: number, percent: number, isActive = true) =>
    files.progresses.get(fileId)?.add(new TdFileProgress(percent, percent, 100, isActive, false)),
};
export type Handles = typeof handles;
Object.assign(window, { handles });
