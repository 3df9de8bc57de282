/** Absolute, since the base of style sheets and workers is another than the page's. */
const folder = globalThis.document ? new URL(".", document.baseURI).pathname : "/";

/** The address under which a view can show a file of the host: a download, a cached or a temporary file. */
export function fileAddress(path: string): string {
  return `${folder}file${path.split("/").map(encodeURIComponent).join("/")}`;
}
