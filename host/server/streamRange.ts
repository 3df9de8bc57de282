/** A player goes on with the next part by itself; no answer ever waits for more than this. */
const mostBytes = 2 * 1024 * 1024;

/**
 * The part of a file of `size` bytes that answers a request, first and last byte included. Players get a part whatever
 * they ask for: a range that makes no sense is bent into one that does.
 */
export function streamRange(
  header: string | undefined,
  size: number,
  most = mostBytes,
): { start: number; end: number } {
  let start = 0;
  let end = Number.POSITIVE_INFINITY;
  if (header?.startsWith("bytes=")) {
    const [first = "", last] = header.slice("bytes=".length).split(",")[0]!.trim().split("-");
    if (first !== "" || last === undefined) {
      start = wholeNumber(first) ?? 0;
      end = wholeNumber(last) ?? end;
    } else {
      const count = wholeNumber(last) ?? 0;
      if (count >= 1) start = Math.max(0, size - count);
    }
  }
  start = Math.min(start, size - 1);
  return { start, end: Math.min(Math.max(end, start), start + most - 1, size - 1) };
}

function wholeNumber(text: string | undefined): number | undefined {
  return text && /^\d+$/.test(text) ? Number(text) : undefined;
}
