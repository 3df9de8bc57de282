/** The program's debug log. Never pass it a secret: session strings, hashes, proxy passwords. */
export function debugLog(line: string): void {
  console.debug(line);
}
