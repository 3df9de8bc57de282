/** One line of what a measurement found. A `*.bench.ts` file gives out a function that returns some. */
export interface Result {
  readonly what: string;
  readonly value: string;
  readonly target?: string;
}

export function median(values: readonly number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? 0;
}

export function format(value: number, unit: string): string {
  return `${Math.round(value).toLocaleString("en")} ${unit}`;
}
