/** For choices that have nothing to do with each other: one that is refused holds up none of the others. */
export async function allTold(telling: readonly Promise<unknown>[]): Promise<void> {
  await Promise.allSettled(telling);
  await Promise.all(telling);
}
