/**
 * Paints simple pictures into arrays of floating-point colours and opacities. Strokes are given in
 * units of the picture's height with y pointing down, and each ends in blend, which lays paint
 * over what a pixel already holds. Order therefore matters: later strokes cover earlier ones.
 * Round forms go through within, which visits the pixels near them, while boxes and lines are
 * turned into polygons for shape. Partly covered pixels get a share of the paint, which keeps
 * edges smooth.
 */
export type Colour = readonly [red: number, green: number, blue: number];

/** "#rrggbb" as a colour. */
export const colour = (hex: string): Colour => {
  // For "#ff8000" the number is 0xff8000, and the shifts below take out 255, 128 and 0.
  const value = Number.parseInt(hex.slice(1), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
};

/**
 * A share of 0 gives a and 1 gives b. Results aren't rounded, so soft gradients keep their
 * fractions.
 */
export const mix = (a: Colour, b: Colour, share: number): Colour => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
  a[2] + (b[2] - a[2]) * share,
];

type Point = readonly [x: number, y: number];

/**
 * A small painter. The height of a picture is 1, its width follows from its shape, so that the same
 * strokes fill any size.
 */
export class Picture {
  /**
   * Three values per pixel, from 0 to 255, row after row from the top. They aren't multiplied by
   * the opacity.
   */
  readonly pixels: Float32Array;
  /**
   * One opacity per pixel, from 0 to 1.
   */
  readonly alpha: Float32Array;
  /** The picture's width in units of its height. */
  readonly span: number;

  /**
   * The colours start at zero, so an opaque picture begins black and any other begins fully
   * transparent.
   */
  constructor(
    readonly width: number,
    readonly height: number,
    isOpaque = true,
  ) {
    this.pixels = new Float32Array(width * height * 3);
    this.alpha = new Float32Array(width * height).fill(isOpaque ? 1 : 0);
    this.span = width / height;
  }

  private blend(index: number, paint: Colour, cover: number): void {
    // This also avoids dividing zero by zero below when the pixel is still transparent.
    if (cover <= 0) return;
    const share = Math.min(1, cover);
    const at = index * 3;
    const under = this.alpha[index] as number;
    const total = share + under * (1 - share);
    // The new paint's part of the combined opacity. Half cover over a pixel of opacity 0.5 gives a
    // total of 0.75 and a weight of 2/3; on an opaque pixel the weight is simply the cover.
    const weight = share / total;
    for (let i = 0; i < 3; i++) {
      const old = this.pixels[at + i] as number;
      this.pixels[at + i] = old + ((paint[i] as number) - old) * weight;
    }
    this.alpha[index] = total;
  }

  /** Colours from `top` to `bottom`, spread evenly. */
  sky(colours: readonly Colour[], top = 0, bottom = 1): void {
    const last = colours.length - 1;
    for (let y = Math.floor(top * this.height); y < Math.min(this.height, bottom * this.height); y++) {
      const position = Math.min(1, Math.max(0, (y / this.height - top) / (bottom - top))) * last;
      // Stopping one short of the last colour keeps the next index in range: with three colours,
      // position 2 mixes colours 1 and 2 with a share of 1.
      const at = Math.min(last - 1, Math.floor(position));
      const paint =
        last === 0
          ? (colours[0] as Colour)
          : mix(colours[at] as Colour, colours[at + 1] as Colour, position - at);
      for (let x = 0; x < this.width; x++) this.blend(y * this.width + x, paint, 1);
    }
  }

  oval(x: number, y: number, rx: number, ry: number, paint: Colour, cover = 1, angle = 0): void {
    // The larger radius is used in both directions, so the visited square holds the oval at any
    // angle.
    const reach = Math.max(rx, ry);
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const edge = Math.min(rx, ry) * this.height;
    this.within(x - reach, y - reach, x + reach, y + reach, (px, py, index) => {
      const dx = px - x;
      const dy = py - y;
      // The offset is turned back by the angle and divided by the radii, so the outline lies at
      // distance 1.
      const distance = Math.hypot((dx * cos + dy * sin) / rx, (dy * cos - dx * sin) / ry);
      // Scaling by the smaller radius in pixels makes the edge about one pixel wide, with half
      // cover on the outline. Negative values outside are dropped by blend.
      this.blend(index, paint, cover * Math.min(1, (1 - distance) * edge + 0.5));
    });
  }

  /** Light that fades with the distance. */
  glow(x: number, y: number, radius: number, paint: Colour, strength: number): void {
    this.within(x - radius, y - radius, x + radius, y + radius, (px, py, index) => {
      const near = 1 - Math.hypot(px - x, py - y) / radius;
      // Squaring makes the light fall off softly: halfway out, a quarter of the strength is left.
      if (near > 0) this.blend(index, paint, strength * near * near);
    });
  }

  /** Fills everything below a line, for hills, water and waves. */
  below(line: (x: number) => number, paint: Colour, cover = 1): void {
    for (let column = 0; column < this.width; column++) {
      const start = line((column + 0.5) / this.height) * this.height;
      for (let row = Math.max(0, Math.floor(start)); row < this.height; row++) {
        // The row that the line crosses is covered in part: a line at 10.3 gives row 10 a cover of
        // 0.7, and the rows below it 1.
        this.blend(row * this.width + column, paint, cover * Math.min(1, row + 1 - start));
      }
    }
  }

  /**
   * Fills a closed polygon, joining the last point to the first. Each pixel row is sampled by four
   * lines, and on each line the space between crossings 1 and 2, 3 and 4 and so on is inside, so
   * overlapping parts of an outline can leave holes.
   */
  shape(points: readonly Point[], paint: Colour, cover = 1): void {
    const xs = points.map(([x]) => x);
    const ys = points.map(([, y]) => y);
    const lines = 4;
    const left = Math.max(0, Math.floor(Math.min(...xs) * this.height));
    const right = Math.min(this.width, Math.ceil(Math.max(...xs) * this.height));
    const top = Math.max(0, Math.floor(Math.min(...ys) * this.height));
    const bottom = Math.min(this.height, Math.ceil(Math.max(...ys) * this.height));
    const covered = new Float32Array(Math.max(0, right - left));
    for (let row = top; row < bottom; row++) {
      covered.fill(0);
      for (let line = 0; line < lines; line++) {
        const y = (row + (line + 0.5) / lines) / this.height;
        const crossings: number[] = [];
        for (let i = 0; i < points.length; i++) {
          const [x1, y1] = points[i] as Point;
          const [x2, y2] = points[(i + 1) % points.length] as Point;
          // An edge counts if exactly one end lies at or above the line. A corner shared by two
          // edges is thus not counted twice, and level edges drop out before they could cause a
          // division by zero.
          if (y1 <= y !== y2 <= y) crossings.push((x1 + ((y - y1) / (y2 - y1)) * (x2 - x1)) * this.height);
        }
        crossings.sort((a, b) => a - b);
        for (let i = 0; i + 1 < crossings.length; i += 2) {
          const from = Math.max(left, crossings[i] as number);
          const to = Math.min(right, crossings[i + 1] as number);
          for (let x = Math.floor(from); x < to; x++) {
            // Width is measured exactly: a span from 2.25 to 4.5 covers pixels 2, 3 and 4 by 0.75,
            // 1 and 0.5, each then divided by the four lines.
            const part = Math.min(x + 1, to) - Math.max(x, from);
            covered[x - left] = (covered[x - left] as number) + part / lines;
          }
        }
      }
      for (let x = left; x < right; x++) {
        this.blend(row * this.width + x, paint, cover * (covered[x - left] as number));
      }
    }
  }

  box(x: number, y: number, width: number, height: number, paint: Colour, cover = 1): void {
    const [right, bottom] = [x + width, y + height];
    this.shape(
      [
        [x, y],
        [right, y],
        [right, bottom],
        [x, bottom],
      ],
      paint,
      cover,
    );
  }

  stroke(from: Point, to: Point, thickness: number, paint: Colour, cover = 1): void {
    // A line without length would divide by zero; with 1 instead, its four corners coincide and
    // nothing is drawn.
    const length = Math.hypot(to[0] - from[0], to[1] - from[1]) || 1;
    const nx = ((from[1] - to[1]) / length) * (thickness / 2);
    const ny = ((to[0] - from[0]) / length) * (thickness / 2);
    this.shape(
      [
        [from[0] + nx, from[1] + ny],
        [to[0] + nx, to[1] + ny],
        [to[0] - nx, to[1] - ny],
        [from[0] - nx, from[1] - ny],
      ],
      paint,
      cover,
    );
  }

  /**
   * Calls visit with the centre of each pixel near the given bounds, in units of the height,
   * together with its index. The bounds are widened a little for soft edges and clipped to the
   * picture, so strokes may reach outside it.
   */
  private within(
    left: number,
    top: number,
    right: number,
    bottom: number,
    visit: (x: number, y: number, index: number) => void,
  ): void {
    const size = this.height;
    const lastX = Math.min(this.width - 1, Math.ceil(right * size));
    const lastY = Math.min(this.height - 1, Math.ceil(bottom * size));
    for (let row = Math.max(0, Math.floor(top * size) - 1); row <= lastY; row++) {
      for (let column = Math.max(0, Math.floor(left * size) - 1); column <= lastX; column++) {
        visit((column + 0.5) / size, (row + 0.5) / size, row * this.width + column);
      }
    }
  }
}
