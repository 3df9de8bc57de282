/** Something the user can mend: shown as one sentence, without a stack. */
export class PlainError extends Error {
  override readonly name = "PlainError";
}
