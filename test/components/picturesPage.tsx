import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { PhotoAvatar } from "../../src/components/pictures/PhotoAvatar.tsx";
import { type PictureFiles, PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import { TDImage } from "../../src/components/pictures/TDImage.tsx";
import type { TdFileRef } from "../../src/records/TdFileRef.ts";
import { TdFileProgress } from "../../src/tdlib/files/TdFileProgress.ts";
import "../../src/theme/theme.css";

/** Files that arrive when the test says so. */
class Files implements PictureFiles {
  slot = 0;
  readonly asked: string[] = [];
  readonly progresses = new Map<number, Broadcast<TdFileProgress>>();
  private readonly waiting = new Map<string, (address: string | undefined) => void>();

  cachedAddress() {
    return undefined;
  }

  address(fileId: number) {
    const key = `${this.slot}:${fileId}`;
    this.asked.push(key);
    return new Promise<string | undefined>((resolve) => this.waiting.set(key, resolve));
  }

  progress(fileId: number) {
    const progress = this.progresses.get(fileId) ?? new Broadcast<TdFileProgress>();
    this.progresses.set(fileId, progress);
    return progress;
  }

  /** A square of one colour, or a file that is no picture. */
  arrive(key: string, color: string | null): void {
    this.waiting.get(key)?.(color ? square(color) : "data:image/png;base64,AAAA");
  }
}

function square(color: string): string {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = 8;
  const context = canvas.getContext("2d")!;
  context.fillStyle = color;
  context.fillRect(0, 0, 8, 8);
  return canvas.toDataURL();
}

const files = new Files();
const root = createRoot(document.getElementById("root")!);

function show(view: ReactNode): void {
  flushSync(() =>
    root.render(
      <PictureFilesContext value={files}>
        <div data-theme="light" style={{ width: 100, height: 100 }}>
          {view}
        </div>
      </PictureFilesContext>,
    ),
  );
}

/** What the test reaches from outside. */
const handles = {
  files,
  square,
  showAvatar: (photo: TdFileRef | undefined, title = "Ada") =>
    show(<PhotoAvatar title={title} photo={photo} />),
  showImage: (image: TdFileRef | undefined, showProgress = false) =>
    show(<TDImage image={image} showProgress={showProgress} />),
  download: (fileId: number, percent: number, isActive = true) =>
    files.progresses.get(fileId)?.add(new TdFileProgress(percent, percent, 100, isActive, false)),
};
export type Handles = typeof handles;
Object.assign(window, { handles });
