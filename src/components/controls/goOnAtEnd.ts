import type { FocusEvent } from "react";

/** For fields that open with a text: the browser puts the cursor before it. */
export function goOnAtEnd({ currentTarget }: FocusEvent<HTMLInputElement | HTMLTextAreaElement>): void {
  const { length } = currentTarget.value;
  currentTarget.setSelectionRange(length, length);
}
