const longestPath = 40;

/** An address for a narrow place: all of whose it is, since what follows may be cut off without harm. */
export function shortAddress(address: string): string {
  const [, site = address, path = ""] = /^((?:[a-z]+:\/\/)?[^\s/?#]*)(.*)$/is.exec(address) ?? [];
  return path.length > longestPath ? `${site}${path.slice(0, longestPath)}…` : address;
}
