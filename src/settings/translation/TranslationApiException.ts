import { ExplainedError } from "../../l10n/ExplainedError.ts";

/** A text couldn't be translated. */
export class TranslationApiException extends ExplainedError {
  override readonly name = "TranslationApiException";
}
