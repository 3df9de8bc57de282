/** The library can't be reached any more; only a new page session helps. */
export class TdLostError extends Error {
  override readonly name = "TdLostError";
}
