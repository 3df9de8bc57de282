/** A saved session can't be used any more. */
export class TdSessionRestoreException extends Error {
  override readonly name = "TdSessionRestoreException";
}
