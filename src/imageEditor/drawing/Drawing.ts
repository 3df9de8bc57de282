import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Point, Size } from "../../base/logicalPixels.ts";
import { whenWiped } from "../../base/whenWiped.ts";
import type { PictureEdits } from "../PictureEdits.ts";
import type { Label } from "./Label.ts";
import { LabelLayer } from "./LabelLayer.ts";
import type { LabelPicture } from "./LabelPicture.ts";
import type { Stroke } from "./Stroke.ts";
import { StrokeLayer } from "./StrokeLayer.ts";

/** What was drawn and written on the picture. It tells of whole strokes; a growing one is only drawn. */
export class Drawing extends ChangeNotifier {
  private readonly strokeLayer: StrokeLayer;
  private readonly labelLayer: LabelLayer;
  private readonly strokes: Stroke[] = [];
  private readonly labels: Label[] = [];
  private growing: Stroke | null = null;

  /** `size` is that of the picture on screen, where one pixel of the file takes `scale`. */
  constructor(size: Size, scale: number) {
    super();
    this.strokeLayer = new StrokeLayer(size, scale);
    this.labelLayer = new LabelLayer(size, scale);
    whenWiped(this.strokeLayer.canvas, () => this.strokeLayer.drawAnew(this.strokes));
    whenWiped(this.labelLayer.canvas, () => this.labelLayer.show(this.labels));
  }

  /** Texts lie over all strokes. */
  get canvases(): readonly HTMLCanvasElement[] {
    return [this.strokeLayer.canvas, this.labelLayer.canvas];
  }

  get isEmpty(): boolean {
    return this.strokes.length + this.labels.length === 0;
  }

  get parts(): Pick<PictureEdits, "strokes" | "labels"> {
    return { strokes: this.strokes, labels: this.labels };
  }

  /** Puts on an empty drawing what another one had. */
  restore({ strokes, labels }: Pick<PictureEdits, "strokes" | "labels">): void {
    this.strokes.push(...strokes);
    this.labels.push(...labels);
    this.strokeLayer.goBackTo(this.strokes);
    this.labelLayer.show(this.labels);
  }

  beginStroke(color: string, width: number, at: Point): void {
    this.growing = { color, width, points: [at.x, at.y] };
    this.strokes.push(this.growing);
    this.notifyListeners();
  }

  extendStroke(points: readonly Point[]): void {
    if (!this.growing || points.length === 0) return;
    const known = this.growing.points.length / 2;
    for (const { x, y } of points) this.growing.points.push(x, y);
    this.strokeLayer.extend(this.growing, known);
  }

  endStroke(): void {
    if (!this.growing) return;
    // Only now is it known to be a dot, which looks different from the start of a line.
    if (this.growing.points.length === 2) this.strokeLayer.extend(this.growing, 0);
    this.growing = null;
    this.strokeLayer.keep(this.strokes.length);
    this.notifyListeners();
  }

  write(label: Label): void {
    this.labels.push(label);
    this.labelLayer.show(this.labels);
    this.notifyListeners();
  }

  /** Takes back the last text, else the last stroke. */
  undo(): void {
    if (this.growing) return;
    if (this.labels.pop()) this.labelLayer.show(this.labels);
    else if (this.strokes.pop()) this.strokeLayer.goBackTo(this.strokes);
    this.notifyListeners();
  }

  /** For the file. */
  async content(): Promise<{ strokes: readonly Stroke[]; labels: readonly LabelPicture[] }> {
    return { strokes: this.strokes, labels: await this.labelLayer.picturesOf(this.labels) };
  }
}
