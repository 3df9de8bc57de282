import type { Rect } from "../../base/logicalPixels.ts";
import { wrapText } from "../../base/wrapText.ts";

const fontSize = 22;
const lineHeight = 26;
const widest = 260;
const mostLines = 4;

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

export const labelFont = (family: string) => `600 ${fontSize}px ${family}`;

/** Draws a text as it is written on screen, its upper left corner at 0, 0. Gives the rectangle that it takes. */
export function drawLabel(context: Context, text: string, family: string): Rect {
  context.font = labelFont(family);
  context.textBaseline = "middle";
  const measure = (line: string) => context.measureText(line).width;
  const lines = wrapText(text, widest, measure).slice(0, mostLines);
  const width = Math.max(...lines.map(measure));
  const ground = { x: -6, y: -4, width: width + 12, height: lines.length * lineHeight + 8 };

  context.save();
  context.fillStyle = "rgb(0 0 0 / 0.38)";
  context.beginPath();
  context.roundRect(ground.x, ground.y, ground.width, ground.height, 6);
  context.fill();
  // Shadows don't turn and grow with what is drawn.
  const { c, d } = context.getTransform();
  context.shadowColor = "#000";
  context.shadowOffsetX = c;
  context.shadowOffsetY = d;
  context.shadowBlur = 3 * Math.hypot(c, d);
  context.fillStyle = "#fff";
  lines.forEach((line, index) => {
    context.fillText(line, 0, (index + 0.5) * lineHeight);
  });
  context.restore();
  return ground;
}
