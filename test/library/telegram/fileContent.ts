/** No two places of it look the same. */
export const fileContent = Buffer.from(
  Uint32Array.from({ length: 1024 * 1024 }, (_, index) => Math.imul(index, 2_654_435_761)).buffer,
);
