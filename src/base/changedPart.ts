interface ChangedPart {
  /** So many members at the beginning are the same. */
  readonly start: number;
  /** Where the same members follow again, in the old list and in the new one. */
  readonly oldEnd: number;
  readonly newEnd: number;
}

/** What one list has in the place of a part of another, when most of their members are the same. */
export function changedPart<T>(old: readonly T[], next: readonly T[]): ChangedPart {
  const shorter = Math.min(old.length, next.length);
  let start = 0;
  while (start < shorter && old[start] === next[start]) start++;
  let oldEnd = old.length;
  let newEnd = next.length;
  for (; oldEnd > start && newEnd > start && old[oldEnd - 1] === next[newEnd - 1]; oldEnd--) newEnd--;
  return { start, oldEnd, newEnd };
}
