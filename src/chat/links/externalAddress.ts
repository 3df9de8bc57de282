const allowed = new Set(["http:", "https:", "mailto:", "tel:"]);

/** A tapped link as an address that may leave the program; none for scripts, files and other programs. */
export function externalAddress(link: string): string | undefined {
  const text = link.trim();
  const hasScheme = /^([a-z][a-z0-9+.-]*:\/\/|(mailto|tel):)/i.test(text);
  const address = hasScheme ? text : `https://${text}`;
  if (!URL.canParse(address)) return undefined;
  const { protocol, href } = new URL(address);
  return allowed.has(protocol) ? href : undefined;
}
