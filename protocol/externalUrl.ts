const allowed = new Set(["http:", "https:", "mailto:", "tel:"]);

/** The address in its normal form when it may leave the program; undefined for every other kind of link. */
export function externalUrl(text: string): string | undefined {
  if (!URL.canParse(text)) return undefined;
  const url = new URL(text);
  return allowed.has(url.protocol) ? url.href : undefined;
}
