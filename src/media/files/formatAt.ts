import { platform } from "../../platform/Platform.ts";
import { type FileFormat, fileFormat, headLength } from "./fileFormat.ts";

/** What is in a file of the host. */
export async function formatAt(path: string): Promise<FileFormat | undefined> {
  const head = await platform().files.readBytes(path, headLength);
  return fileFormat(new Blob([head as Uint8Array<ArrayBuffer>]));
}
