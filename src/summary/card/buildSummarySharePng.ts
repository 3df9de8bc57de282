import { wrapText } from "../../base/wrapText.ts";
import { appIconPictures } from "../../components/icons/appIconPictures.ts";
import { cssColor, withOpacity } from "../../theme/colors/argb.ts";
import { brandShades } from "../../theme/colors/brandShades.ts";
import { brightnessOfMode } from "../../theme/colors/brightness.ts";
import type { ThemeController } from "../../theme/ThemeController.ts";
import { directionOf } from "./directionOf.ts";
import type { SummaryCardContent } from "./SummaryCardContent.ts";

const width = 1080;
const edge = 40;
const gap = 28;
const logoSize = 56;
const innerWidth = width - 2 * edge;

const palettes = {
  light: { ground: "#f7f8fb", panel: "#fffffff2", text: "#111827", muted: "#656c7a", tint: 0.18 },
  dark: { ground: "#141820", panel: "#1c2230d9", text: "#ffffff", muted: "#9aa3b5", tint: 0.35 },
};

type Ink = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

interface TextStyle {
  readonly size: number;
  readonly weight: number;
  readonly color: string;
  readonly lineHeight: number;
}

interface TextBlock {
  readonly style: TextStyle;
  readonly lines: readonly string[];
  readonly direction: "ltr" | "rtl";
  readonly height: number;
}

export interface SummaryPicture {
  readonly bytes: Uint8Array;
  readonly width: number;
  readonly height: number;
}

/** The card as a PNG picture. No view is needed for it: it is also drawn while nobody sees the program. */
export async function buildSummarySharePng(
  content: SummaryCardContent,
  theme: ThemeController,
): Promise<SummaryPicture> {
  const family = getComputedStyle(document.querySelector("[data-theme]") ?? document.body).fontFamily;
  const texts = ["Zelk 0123456789", ...Object.values(content).flat()].join(" ");
  const [logo] = await Promise.all([
    loadLogo(),
    // What is missing in the end is drawn with a font of the machine.
    ...[400, 600, 700].map((weight) =>
      document.fonts.load(`${weight} 24px ${family}`, texts).catch(() => []),
    ),
  ]);
  return new CardPainter(content, theme, family).paint(logo);
}

async function loadLogo(): Promise<HTMLImageElement | null> {
  const image = new Image(2 * logoSize, 2 * logoSize);
  return new Promise((resolve) => {
    image.onload = () => resolve(image);
    image.onerror = () => resolve(null);
    image.src = appIconPictures.default;
  });
}

class CardPainter {
  private readonly palette;
  private readonly brand;
  private readonly fill;
  private ink: Ink = new OffscreenCanvas(1, 1).getContext("2d")!;

  constructor(
    private readonly content: SummaryCardContent,
    theme: ThemeController,
    private readonly family: string,
  ) {
    const brightness = brightnessOfMode(theme.mode);
    const { textOnAccent, fill } = brandShades(theme.brandColor, brightness);
    this.palette = palettes[brightness];
    this.brand = textOnAccent;
    this.fill = fill;
  }

  async paint(logo: HTMLImageElement | null): Promise<SummaryPicture> {
    const { text, muted } = this.palette;
    const { content } = this;
    const brand = cssColor(this.brand);
    const title = this.block(content.chatTitle, { size: 20, weight: 400, color: muted, lineHeight: 1.3 });
    const headline = this.block(content.headline, { size: 36, weight: 700, color: text, lineHeight: 1.25 });
    const points = content.points.map((point) =>
      this.block(point, { size: 24, weight: 400, color: text, lineHeight: 1.4 }, 892),
    );
    const todo = this.block(content.todo, { size: 24, weight: 600, color: brand, lineHeight: 1.35 }, 908);
    const footer = this.block(content.footer, { size: 18, weight: 400, color: muted, lineHeight: 1.3 });

    const rowHeights = points.map(({ height }) => Math.max(36, height));
    const pointsHeight =
      rowHeights.reduce((sum, height) => sum + height, 0) + 18 * Math.max(0, points.length - 1);
    const todoHeight = todo.height && todo.height + 36;
    const panelHeight = pointsHeight + todoHeight + (todoHeight && pointsHeight && 24) + 2 * gap;
    const titleHeight = title.height && title.height + 12;
    const contentHeight = titleHeight + headline.height + panelHeight + footer.height;

    const canvas = new OffscreenCanvas(width, 2 * edge + logoSize + 3 * gap + contentHeight);
    this.ink = canvas.getContext("2d")!;
    this.paintGround(canvas.height);
    this.paintHeader(logo);
    let y = edge + logoSize + gap;
    this.write(title, edge, y);
    y += titleHeight;
    this.write(headline, edge, y);
    y += headline.height + gap;
    this.box(edge, y, innerWidth, panelHeight, 20, this.palette.panel);
    let row = y + gap;
    points.forEach((point, index) => {
      this.paintNumber(index + 1, row + 18);
      // One line stands beside the middle of its number.
      this.write(point, 120, row + Math.max(0, (36 - point.height) / 2));
      row += rowHeights[index]! + 18;
    });
    if (todoHeight) {
      if (points.length > 0) row += 6;
      this.box(68, row, 944, todoHeight, 14, this.tint(0.12));
      this.write(todo, 86, row + 18);
    }
    this.write(footer, edge, y + panelHeight + gap);
    const picture = await canvas.convertToBlob({ type: "image/png" });
    return { bytes: new Uint8Array(await picture.arrayBuffer()), width, height: canvas.height };
  }

  private paintGround(height: number): void {
    const { ink } = this;
    const gradient = ink.createLinearGradient(0, 0, width, height);
    gradient.addColorStop(0, this.tint(this.palette.tint));
    gradient.addColorStop(1, this.tint(0));
    // Below the round corners, too: as a photo they would turn black.
    ink.fillStyle = this.palette.ground;
    ink.fillRect(0, 0, width, height);
    ink.beginPath();
    ink.roundRect(0, 0, width, height, 28);
    ink.fillStyle = gradient;
    ink.fill();
    ink.strokeStyle = this.tint(0.25);
    ink.lineWidth = 4;
    ink.clip();
    ink.stroke();
  }

  private paintHeader(logo: HTMLImageElement | null): void {
    const { ink } = this;
    ink.save();
    ink.beginPath();
    ink.roundRect(edge, edge, logoSize, logoSize, 14);
    ink.clip();
    ink.fillStyle = this.tint(0.3);
    ink.fillRect(edge, edge, logoSize, logoSize);
    if (logo) ink.drawImage(logo, edge, edge, logoSize, logoSize);
    ink.restore();
    const middle = edge + logoSize / 2;
    const name = { size: 32, weight: 600, color: this.palette.text, lineHeight: 1.2 };
    this.writeAround("Zelk", name, 112, middle);
    if (!this.content.rangeLabel) return;
    const label = { size: 18, weight: 600, color: cssColor(this.brand), lineHeight: 1.2 };
    this.use(label);
    const labelWidth = ink.measureText(this.content.rangeLabel).width;
    const left = width - edge - labelWidth - 32;
    this.box(left, middle - 19, labelWidth + 32, 38, 19, this.tint(0.15));
    this.writeAround(this.content.rangeLabel, label, left + 16, middle);
  }

  private paintNumber(value: number, middle: number): void {
    const { ink } = this;
    ink.fillStyle = cssColor(this.fill);
    ink.beginPath();
    ink.arc(86, middle, 18, 0, 2 * Math.PI);
    ink.fill();
    const style = { size: 18, weight: 700, color: "#ffffff", lineHeight: 1 };
    this.use(style);
    this.writeAround(String(value), style, 86 - ink.measureText(String(value)).width / 2, middle);
  }

  /** Names and quotes may be written from right to left, also within a line. */
  private block(text: string, style: TextStyle, maxWidth = innerWidth): TextBlock {
    this.use(style);
    const lines = wrapText(text, maxWidth, (part) => this.ink.measureText(part).width);
    return {
      style,
      lines,
      direction: directionOf(text),
      height: Math.ceil(lines.length * style.size * style.lineHeight),
    };
  }

  private write({ style, lines, direction }: TextBlock, x: number, y: number): void {
    const lineHeight = style.size * style.lineHeight;
    lines.forEach((line, index) => {
      this.writeAround(line, style, x, y + (index + 0.5) * lineHeight, direction);
    });
  }

  private writeAround(
    text: string,
    style: TextStyle,
    x: number,
    middle: number,
    direction: TextBlock["direction"] = "ltr",
  ): void {
    const { ink } = this;
    this.use(style);
    ink.direction = direction;
    ink.textAlign = "left";
    // Capitals reach about 0.71 of the size above the baseline, in every font alike.
    ink.fillText(text, x, middle + style.size * 0.355);
  }

  private use({ size, weight, color }: TextStyle): void {
    this.ink.font = `${weight} ${size}px ${this.family}`;
    this.ink.fillStyle = color;
  }

  private box(x: number, y: number, boxWidth: number, height: number, radius: number, color: string): void {
    this.ink.fillStyle = color;
    this.ink.beginPath();
    this.ink.roundRect(x, y, boxWidth, height, radius);
    this.ink.fill();
  }

  private tint(opacity: number): string {
    return cssColor(withOpacity(this.fill, opacity));
  }
}
