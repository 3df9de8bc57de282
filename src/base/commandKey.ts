/** What a key means in a command: keyboards that write other scripts still have a Latin letter on each for that. */
export function commandKey({ key, keyCode }: Pick<KeyboardEvent, "key" | "keyCode">): string {
  const isLetter = keyCode >= 65 && keyCode <= 90;
  return isLetter ? String.fromCharCode(keyCode).toLowerCase() : key;
}
