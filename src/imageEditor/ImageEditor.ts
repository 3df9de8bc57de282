import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Point, Rect, Size } from "../base/logicalPixels.ts";
import { reportError } from "../base/reportError.ts";
import { sameData } from "../base/sameData.ts";
import { whenWiped } from "../base/whenWiped.ts";
import { showBitmap } from "../media/images/showBitmap.ts";
import { fileAddress } from "../platform/fileAddress.ts";
import { platform } from "../platform/Platform.ts";
import { defaultCrop } from "./crop/crop.ts";
import { Drawing } from "./drawing/Drawing.ts";
import type { PictureEdits } from "./PictureEdits.ts";
import { turnedPart, turnedSize, unturnedPoint } from "./turns.ts";
import { PictureWorker } from "./worker/PictureWorker.ts";

export type EditTool = "crop" | "mask" | "draw" | "text";

export interface LoadedPicture extends Size {
  readonly drawing: Drawing;
  /** The picture and what is drawn on it, from below. */
  readonly layers: readonly HTMLCanvasElement[];
}

/** Telegram shows profile photos no larger. */
const avatarSide = 1280;

/** A picture being edited. The worker has its file, the page a copy of the screen's size. */
export class ImageEditor extends ChangeNotifier {
  private readonly worker = new PictureWorker();
  picture: LoadedPicture | null = null;
  hasFailed = false;
  isSaving = false;
  tool: EditTool = "crop";
  /** In pixels of the turned picture. */
  crop: Rect = { x: 0, y: 0, width: 0, height: 0 };
  /** Clockwise, by a quarter each. */
  turns = 0;
  /** Of strokes to come, in pixels of the screen. */
  readonly widths = { mask: 34, draw: 8 };

  constructor(
    private readonly path: string,
    readonly isAvatar: boolean,
    /** To go on with. */
    private readonly earlier?: PictureEdits,
  ) {
    super();
  }

  /** The turned picture's. */
  get size(): Size {
    return this.picture ? turnedSize(this.picture, this.turns) : { width: 0, height: 0 };
  }

  async load(): Promise<void> {
    this.update({ hasFailed: false });
    try {
      const response = await fetch(fileAddress(this.path));
      if (!response.ok) throw new Error(`There is no picture at ${this.path}`);
      // Sharp on the whole screen, however the picture is turned or the window resized later.
      const longestSide = Math.max(screen.width, screen.height) * devicePixelRatio;
      const file = await response.blob();
      const { width, height, preview } = await this.worker.open(file, longestSide);
      const layer = document.createElement("canvas");
      showBitmap(layer, preview);
      whenWiped(layer, () => {
        this.worker
          .open(file, longestSide)
          .then((again) => showBitmap(layer, again.preview))
          .catch(reportError);
      });
      const drawing = new Drawing({ width: layer.width, height: layer.height }, layer.width / width);
      drawing.addListener(() => this.notifyListeners());
      const size = { width, height };
      const layers = [layer, ...drawing.canvases];
      const { earlier } = this;
      if (earlier) {
        drawing.restore(earlier);
        this.turns = earlier.turns;
      }
      this.picture = { ...size, drawing, layers };
      // It may have been turned before it was here.
      this.setCrop(earlier?.crop ?? defaultCrop(this.size, this.isAvatar));
    } catch {
      this.update({ hasFailed: true });
    }
  }

  /** What the file doesn't have yet; undefined while the picture isn't there. */
  get edits(): PictureEdits | undefined {
    const { picture, crop, turns } = this;
    return picture ? { crop, turns, ...picture.drawing.parts } : undefined;
  }

  /** The file is another picture by now than what its user sees. */
  get isEdited(): boolean {
    const { picture, crop, turns, isAvatar } = this;
    if (!picture) return false;
    return turns !== 0 || !picture.drawing.isEmpty || !sameData(crop, defaultCrop(picture, isAvatar));
  }

  get canUndo(): boolean {
    return !this.isSaving && this.picture?.drawing.isEmpty === false;
  }

  undo(): void {
    if (this.canUndo) this.picture!.drawing.undo();
  }

  choose(tool: EditTool): void {
    this.update({ tool });
  }

  setWidth(tool: "mask" | "draw", width: number): void {
    this.widths[tool] = width;
    this.notifyListeners();
  }

  setCrop(crop: Rect): void {
    this.update({ crop });
  }

  resetCrop(): void {
    this.setCrop(defaultCrop(this.size, this.isAvatar));
  }

  /** The crop and what was drawn turn with the picture. */
  rotate(): void {
    if (this.isSaving) return;
    const crop = turnedPart(this.crop, this.size);
    this.turns = (this.turns + 1) % 4;
    this.setCrop(crop);
  }

  /** The point of the file's own picture that is seen at this one of the turned picture. */
  unturned(point: Point): Point {
    return this.picture ? unturnedPoint(point, this.picture, this.turns) : point;
  }

  /** The path of the edited copy; undefined when the page was closed meanwhile, or saves already. */
  async save(): Promise<string | undefined> {
    if (!this.picture || this.isSaving) return undefined;
    this.update({ isSaving: true });
    try {
      const { crop, turns } = this;
      const longestSide = this.isAvatar ? avatarSide : undefined;
      const drawn = await this.picture.drawing.content();
      const copy = await this.worker.save({ crop, turns, longestSide, ...drawn });
      const { files } = platform();
      const path = await files.takeIn(copy, `zelk_edit_${Date.now()}000.jpg`);
      if (!this.isDisposed) return path;
      files.delete(path).catch(reportError);
      return undefined;
    } finally {
      this.update({ isSaving: false });
    }
  }

  override dispose(): void {
    this.worker.dispose();
    super.dispose();
  }

  private update(
    changes: Partial<Pick<ImageEditor, "picture" | "hasFailed" | "isSaving" | "tool" | "crop">>,
  ): void {
    Object.assign(this, changes);
    this.notifyListeners();
  }
}
