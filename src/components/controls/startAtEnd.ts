/** For fields that open with a text: the browser puts the cursor before it. */
export function startAtEnd(field: HTMLInputElement | HTMLTextAreaElement | null): void {
  field?.setSelectionRange(field.value.length, field.value.length);
}
