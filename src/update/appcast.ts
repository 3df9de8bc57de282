/** One published version. */
export interface Release {
  readonly version: string;
  /** Where a person can read about it and get it. */
  readonly link: string;
}

/** The newest version that the feed tells of; null when there is none. Fails on a text that is no XML. */
export function newestRelease(feed: string): Release | null {
  const xml = new DOMParser().parseFromString(feed, "text/xml");
  if (xml.querySelector("parsererror")) throw new Error("The update feed can't be read");
  const releases = [...xml.querySelectorAll("item")].flatMap((item) => releaseOf(item) ?? []);
  return releases.reduce<Release | null>(
    (best, release) => (best && compareVersions(best.version, release.version) >= 0 ? best : release),
    null,
  );
}

/** The version stands in the item itself or on its download, in a namespace of its own. */
function releaseOf(item: Element): Release | null {
  const find = (name: string) => item.getElementsByTagNameNS("*", name)[0];
  const enclosure = find("enclosure");
  const onDownload = (name: string) =>
    [...(enclosure?.attributes ?? [])].find((attribute) => attribute.localName === name)?.value;
  const version = [
    find("shortVersionString")?.textContent,
    onDownload("shortVersionString"),
    find("version")?.textContent,
    onDownload("version"),
  ].find((text) => text?.trim());
  const link = find("link")?.textContent?.trim() || enclosure?.getAttribute("url");
  return version && link ? { version: version.trim(), link } : null;
}

/** Below 0 when `a` is older: 1.9 comes before 1.10. */
export function compareVersions(a: string, b: string): number {
  const [left, right] = [a, b].map((version) =>
    version.split(".").map((part) => Number.parseInt(part, 10) || 0),
  );
  for (let index = 0; index < Math.max(left!.length, right!.length); index += 1) {
    const difference = (left![index] ?? 0) - (right![index] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}
