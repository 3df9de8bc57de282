import { CanvasLayer } from "./CanvasLayer.ts";
import { drawLabel, labelFont } from "./drawLabel.ts";
import type { Label } from "./Label.ts";
import type { LabelPicture } from "./LabelPicture.ts";

/** Beyond that a text isn't seen any sharper, and its picture could become larger than a canvas may be. */
const sharpest = 16;

/** The texts on screen. Only the page has the program's fonts, so it also draws them for the file. */
export class LabelLayer extends CanvasLayer {
  private family = "sans-serif";
  private shown: readonly Label[] = [];

  /** The texts are seen at once, and again when their fonts are there. */
  show(labels: readonly Label[]): void {
    this.family = getComputedStyle(this.canvas).fontFamily || this.family;
    this.shown = labels;
    this.draw();
    void this.loadFonts(labels).then(() => this.draw());
  }

  async picturesOf(labels: readonly Label[]): Promise<LabelPicture[]> {
    await this.loadFonts(labels);
    return labels.map((label) => this.pictureOf(label));
  }

  /** Fonts come in slices, each when a text needs it; a canvas doesn't wait for them. */
  private async loadFonts(labels: readonly Label[]): Promise<void> {
    const font = labelFont(this.family);
    // Without its own font a text is drawn in another one.
    await Promise.allSettled(labels.map(({ text }) => document.fonts.load(font, text)));
  }

  private draw(): void {
    this.context.reset();
    for (const { text, position, scale, turns } of this.shown) {
      this.context.resetTransform();
      this.context.scale(this.scale, this.scale);
      this.context.translate(position.x, position.y);
      this.context.rotate((-turns * Math.PI) / 2);
      this.context.scale(scale, scale);
      drawLabel(this.context, text, this.family);
    }
  }

  private pictureOf({ text, position, scale, turns }: Label): LabelPicture {
    const sharpness = Math.min(scale, sharpest);
    const canvas = new OffscreenCanvas(1, 1);
    const context = canvas.getContext("2d")!;
    const bounds = drawLabel(context, text, this.family);
    canvas.width = Math.ceil(bounds.width * sharpness);
    canvas.height = Math.ceil(bounds.height * sharpness);
    context.scale(sharpness, sharpness);
    context.translate(-bounds.x, -bounds.y);
    drawLabel(context, text, this.family);
    return { bitmap: canvas.transferToImageBitmap(), bounds, position, scale, turns };
  }
}
