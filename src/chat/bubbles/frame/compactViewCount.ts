/*
 * Shortens a count to whole thousands, or to one decimal below ten thousand and from a million on.
 */
import { formatNumber } from "../../../l10n/formats.ts";

/** A count in little room, such as "1.2K". */
export function compactViewCount(count: number): string {
  if (count < 1000) return String(count);
  if (count < 10_000) return `${oneDecimal(count / 1000)}K`;
  // Cut rather than rounded, so 999_999 can't become "1000K".
  if (count < 1_000_000) return `${Math.trunc(count / 1000)}K`;
  return `${oneDecimal(count / 1_000_000)}M`;
}

const oneDecimal = (value: number) => formatNumber(value, { maximumFractionDigits: 1 });
