/*
 * Turns a painted picture into a complete JPEG file in memory. encodeJpeg writes the headers with
 * the tables a decoder needs, then goes through the picture in blocks of 8 by 8 pixels, each split
 * into brightness and two colour parts. writeBlock transforms and quantises one part and writes
 * its numbers as variable-length codes through a BitWriter. The tables in the headers must be the
 * very ones used for coding, or a decoder would read the bits wrongly.
 */
import type { Picture } from "./Picture.ts";

/**
 * For each place in the file's order, the index in a block stored row by row. It runs from low to
 * high frequencies, which gathers the zeros at the end.
 */
const zigzag = [
  0, 1, 8, 16, 9, 2, 3, 10, 17, 24, 32, 25, 18, 11, 4, 5, 12, 19, 26, 33, 40, 48, 41, 34, 27, 20, 13, 6, 7,
  14, 21, 28, 35, 42, 49, 56, 57, 50, 43, 36, 29, 22, 15, 23, 30, 37, 44, 51, 58, 59, 52, 45, 38, 31, 39, 46,
  53, 60, 61, 54, 47, 55, 62, 63,
];

interface CodeTable {
  /** How many codes there are of each length, from 1 to 16 bits. */
  readonly lengths: readonly number[];
  /**
   * The symbols in order of their codes, shortest first; there must be as many as the lengths add
   * up to.
   */
  readonly values: readonly number[];
  readonly codes: ReadonlyMap<number, readonly [code: number, length: number]>;
}

/**
 * Numbers the codes as a JPEG decoder does, from lengths and values alone. Codes of one length
 * count upwards, and a zero bit is appended on going to the next length. In firstTable, value 0
 * gets 00, values 1 to 5 get 010 to 110, and value 6 gets 1110.
 */
function codeTable(lengths: readonly number[], values: readonly number[]): CodeTable {
  const codes = new Map<number, readonly [number, number]>();
  let code = 0;
  let at = 0;
  lengths.forEach((count, index) => {
    for (let i = 0; i < count; i++) codes.set(values[at++] as number, [code++, index + 1]);
    code <<= 1;
  });
  return { lengths, values, codes };
}

const firstTable = codeTable(
  [0, 1, 5, 1, 1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0],
  [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11],
);

/** Coefficients by run of zeros (high half) and size (low half); short codes for short runs and small sizes. */
const coefficientTable = (() => {
  // Two special symbols, end of block and sixteen zeros, plus 16 runs times 10 sizes make 162, the
  // sum of the lengths below.
  const symbols = [0x00, 0xf0];
  for (let run = 0; run < 16; run++) for (let size = 1; size <= 10; size++) symbols.push(run * 16 + size);
  // An estimate of how rare a symbol is; just the resulting order matters. End of block, at 1.5,
  // comes before run 0 with size 1, at 1.6, while run 1 with size 2 costs 5.6.
  const cost = (symbol: number) => {
    if (symbol === 0x00) return 1.5;
    if (symbol === 0xf0) return 10;
    return (symbol & 15) * 1.6 + Math.log2((symbol >> 4) + 1) * 2.4;
  };
  symbols.sort((a, b) => cost(a) - cost(b));
  return codeTable([0, 2, 1, 3, 3, 2, 4, 3, 5, 5, 4, 4, 0, 0, 1, 125], symbols);
})();

/**
 * The cosine transform's factors, eight positions for each frequency. The scaling is included, so
 * writeBlock just multiplies and adds.
 */
const cosines = Float32Array.from({ length: 64 }, (_, index) => {
  const [frequency, position] = [index >> 3, index & 7];
  return (
    Math.cos(((2 * position + 1) * frequency * Math.PI) / 16) * (frequency === 0 ? Math.SQRT1_2 : 1) * 0.5
  );
});

class BitWriter {
  readonly bytes: number[] = [];
  private buffer = 0;
  private count = 0;

  write(value: number, length: number): void {
    for (let i = length - 1; i >= 0; i--) {
      // Bits enter from the right, highest first, and a byte is passed on as soon as eight are
      // there.
      this.buffer = (this.buffer << 1) | ((value >> i) & 1);
      if (++this.count < 8) continue;
      this.bytes.push(this.buffer);
      // In JPEG data 0xff starts a marker, so a zero must follow when it is an ordinary byte.
      if (this.buffer === 0xff) this.bytes.push(0);
      this.buffer = 0;
      this.count = 0;
    }
  }

  end(): void {
    // Fills the last byte with ones; if no bits are pending, nothing is added.
    while (this.count !== 0) this.write(1, 1);
  }
}

/**
 * Two divisor tables, for brightness and for colour, growing towards high frequencies where loss
 * is less visible. Quality 80 gives a scale of 0.4, so the brightness divisors run from 4 to 38.
 * The limits keep each divisor within a byte and above zero.
 */
function quantisers(quality: number): readonly (readonly number[])[] {
  const scale = quality < 50 ? 50 / quality : 2 - quality / 50;
  const table = (base: number, slope: number) =>
    Array.from({ length: 64 }, (_, at) =>
      Math.max(1, Math.min(255, Math.round((base + slope * ((at >> 3) + (at & 7))) * scale))),
    );
  return [table(11, 6), table(17, 11)];
}

/** A baseline JPEG of the picture; what is transparent becomes white. */
export function encodeJpeg(picture: Picture, quality = 80): Uint8Array {
  const { width, height, pixels, alpha } = picture;
  const tables = quantisers(quality);
  const out: number[] = [0xff, 0xd8];
  const segment = (marker: number, content: readonly number[]) => {
    // The length counts its own two bytes, but not the marker.
    const length = content.length + 2;
    out.push(0xff, marker, length >> 8, length & 255, ...content);
  };
  segment(0xe0, [0x4a, 0x46, 0x49, 0x46, 0, 1, 1, 0, 0, 1, 0, 1, 0, 0]);
  tables.forEach((table, id) => {
    // The file lists the divisors in zigzag order, while writeBlock uses them row by row.
    segment(0xdb, [id, ...zigzag.map((at) => table[at] as number)]);
  });
  const size = [height >> 8, height & 255, width >> 8, width & 255];
  // Eight bits per sample and three parts, none of them reduced in resolution (0x11). The first
  // uses divisor table 0, the others table 1.
  segment(0xc0, [8, ...size, 3, 1, 0x11, 0, 2, 0x11, 1, 3, 0x11, 1]);
  segment(0xc4, [0x00, ...firstTable.lengths, ...firstTable.values]);
  segment(0xc4, [0x10, ...coefficientTable.lengths, ...coefficientTable.values]);
  segment(0xda, [3, 1, 0, 2, 0, 3, 0, 0, 63, 0]);

  const bits = new BitWriter();
  // The previous block's first coefficient for each part, because the file stores differences; all
  // three start at zero.
  const last = [0, 0, 0];
  const planes = [new Float32Array(64), new Float32Array(64), new Float32Array(64)] as const;
  for (let top = 0; top < height; top += 8) {
    for (let left = 0; left < width; left += 8) {
      for (let i = 0; i < 64; i++) {
        // Blocks that stick out repeat the last column and row: at a width of 10, columns 10 to 15
        // read column 9.
        const x = Math.min(width - 1, left + (i & 7));
        const y = Math.min(height - 1, top + (i >> 3));
        const index = y * width + x;
        const cover = alpha[index] as number;
        // Mixes the colour with white by its opacity; at 0 the result is 255.
        const channel = (at: number) => 255 + ((pixels[index * 3 + at] as number) - 255) * cover;
        const [r, g, b] = [channel(0), channel(1), channel(2)];
        // Brightness is shifted by 128 to centre it on zero, as the transform expects; the colour
        // parts are centred already.
        planes[0][i] = 0.299 * r + 0.587 * g + 0.114 * b - 128;
        planes[1][i] = -0.1687 * r - 0.3313 * g + 0.5 * b;
        planes[2][i] = 0.5 * r - 0.4187 * g - 0.0813 * b;
      }
      for (let part = 0; part < 3; part++) {
        const table = tables[part === 0 ? 0 : 1] as readonly number[];
        last[part] = writeBlock(bits, planes[part] as Float32Array, table, last[part] as number);
      }
    }
  }
  bits.end();
  const head = out.length;
  const result = new Uint8Array(head + bits.bytes.length + 2);
  result.set(out);
  result.set(bits.bytes, head);
  result.set([0xff, 0xd9], head + bits.bytes.length);
  return result;
}

/**
 * Working space shared by all blocks to avoid new arrays. Each writeBlock call overwrites it and
 * returns just a number, so nothing may keep a reference to it.
 */
const halfway = new Float32Array(64);
const coefficients = new Int32Array(64);

function writeBlock(
  bits: BitWriter,
  block: Float32Array,
  table: readonly number[],
  previous: number,
): number {
  // The transform runs along the rows first and then down the columns, which takes far fewer
  // multiplications than doing both at once.
  for (let row = 0; row < 8; row++) {
    for (let u = 0; u < 8; u++) {
      let sum = 0;
      for (let x = 0; x < 8; x++) sum += (block[row * 8 + x] as number) * (cosines[u * 8 + x] as number);
      halfway[row * 8 + u] = sum;
    }
  }
  for (let u = 0; u < 8; u++) {
    for (let v = 0; v < 8; v++) {
      let sum = 0;
      for (let y = 0; y < 8; y++) sum += (halfway[y * 8 + u] as number) * (cosines[v * 8 + y] as number);
      coefficients[v * 8 + u] = Math.round(sum / (table[v * 8 + u] as number));
    }
  }
  const first = coefficients[0] as number;
  writeNumber(bits, firstTable, 0, first - previous);
  let zeros = 0;
  for (let i = 1; i < 64; i++) {
    const value = coefficients[zigzag[i] as number] as number;
    if (value === 0) {
      zeros += 1;
      continue;
    }
    // A symbol holds a run of at most 15, so longer ones are split: 20 zeros before a 3 become one
    // 0xf0 and then run 4 with size 2.
    for (; zeros > 15; zeros -= 16) writeCode(bits, coefficientTable, 0xf0);
    writeNumber(bits, coefficientTable, zeros, value);
    zeros = 0;
  }
  // One symbol stands for all remaining zeros. It is left out if the last coefficient isn't zero,
  // since the block is then full.
  if (zeros > 0) writeCode(bits, coefficientTable, 0x00);
  return first;
}

function writeCode(bits: BitWriter, table: CodeTable, symbol: number): void {
  const [code, length] = table.codes.get(symbol) as readonly [number, number];
  bits.write(code, length);
}

function writeNumber(bits: BitWriter, table: CodeTable, zeros: number, value: number): void {
  // The number of bits the absolute value needs: 5 takes 3, and 0 takes none, so no bits follow
  // its code.
  const size = 32 - Math.clz32(Math.abs(value));
  writeCode(bits, table, zeros * 16 + size);
  // Negative numbers are shifted to start with a 0 bit, which tells a decoder the sign: at size 3,
  // 5 is written as 101 and -5 as 010.
  if (size > 0) bits.write(value < 0 ? value + (1 << size) - 1 : value, size);
}
