/**
 * Endings of files that are also those of addresses, or look so. Where an ending is mostly that of an address, as
 * with "sh" or "ai", it isn't here.
 */
const endings =
  "apk|avi|bat|bmp|conf|cpp|css|csv|dmg|docx?|epub|exe|flac|gif|gz|heic|html?|iso|jar|java|jpe?g|js|json|key|log|md|mkv|mov|mpe?g|odt|ogg|pdf|png|pptx?|psd|py|rar|rtf|svg|tar|tex|tsx?|txt|wav|webm|webp|xlsx?|xml|ya?ml|zip";
const fileName = new RegExp(String.raw`^[^\s/:@?#]+\.(?:${endings})$`, "i");

/** "notes.md" is a file that somebody talks about, not an address in the web. */
export function isFileName(text: string): boolean {
  return fileName.test(text);
}
