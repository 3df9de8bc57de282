/** A count in little room, such as "1.2K". */
export function compactViewCount(count: number): string {
  if (count < 1000) return String(count);
  if (count < 10_000) return `${oneDecimal(count / 1000)}K`;
  if (count < 1_000_000) return `${Math.trunc(count / 1000)}K`;
  return `${oneDecimal(count / 1_000_000)}M`;
}

function oneDecimal(value: number): string {
  return String(Math.round(value * 10) / 10);
}
