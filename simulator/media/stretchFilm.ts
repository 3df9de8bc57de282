interface Box {
  readonly type: string;
  /** Of the box itself, with its head of eight bytes. */
  readonly start: number;
  readonly end: number;
}

const headSize = 8;
const containers = new Set(["moov", "trak", "mdia", "minf", "stbl"]);

/**
 * The same film in a file of this size: its pictures and sounds lie further apart, as in one of better quality. Takes an
 * MP4 whose index stands at the end.
 */
export function stretchFilm(film: Uint8Array, size: number): Uint8Array {
  const view = new DataView(film.buffer, film.byteOffset, film.byteLength);
  const boxes = boxesOf(view, 0, film.length);
  const data = boxes.find(({ type }) => type === "mdat");
  const tables = boxes.filter(({ type }) => type === "stco");
  const index = boxes.find(({ type }) => type === "moov");
  if (!data || !index || index.start < data.end) throw new Error("The film's index must stand at its end");

  const entries = tables.flatMap(({ start }) =>
    Array.from({ length: view.getUint32(start + 12) }, (_, entry) => start + 16 + entry * 4),
  );
  const chunks = entries.map((at) => view.getUint32(at)).sort((a, b) => a - b);
  const gap = Math.floor((size - film.length) / chunks.length);
  const stretched = new Uint8Array(size);
  const moved = new Map<number, number>();
  stretched.set(film.subarray(0, chunks[0]));
  for (const [index, chunk] of chunks.entries()) {
    const target = chunk + index * gap;
    moved.set(chunk, target);
    stretched.set(film.subarray(chunk, chunks[index + 1] ?? data.end), target);
  }

  const grown = size - film.length;
  stretched.set(film.subarray(data.end), data.end + grown);
  const result = new DataView(stretched.buffer);
  result.setUint32(data.start, data.end - data.start + grown);
  for (const at of entries) result.setUint32(at + grown, moved.get(view.getUint32(at)) ?? 0);
  return stretched;
}

/** All boxes between two places, those inside of others too. */
function boxesOf(view: DataView, from: number, to: number): Box[] {
  const boxes: Box[] = [];
  for (let start = from; start < to; ) {
    const end = start + view.getUint32(start);
    const type = String.fromCharCode(...Array.from({ length: 4 }, (_, i) => view.getUint8(start + 4 + i)));
    boxes.push({ type, start, end });
    if (containers.has(type)) boxes.push(...boxesOf(view, start + headSize, end));
    start = end;
  }
  return boxes;
}
