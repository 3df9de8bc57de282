import type { TdObject } from "../../tdlib/TdObject.ts";

/** A text with its formatting, ready to be sent. */
export class FormattedTextPayload {
  constructor(
    readonly text: string,
    /** TDLib's `textEntity` objects. */
    readonly entities: readonly TdObject[] = [],
  ) {}

  toTdJson(): TdObject {
    const { text, entities } = this;
    return { "@type": "formattedText", text, ...(entities.length > 0 && { entities }) };
  }
}
