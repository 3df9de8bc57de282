/** A text couldn't be translated. The message says why, in the user's language. */
export class TranslationApiException extends Error {
  override readonly name = "TranslationApiException";
}
