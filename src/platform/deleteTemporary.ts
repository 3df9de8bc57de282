import { reportError } from "../base/reportError.ts";
import { type FileService, platform } from "./Platform.ts";

type Files = Pick<FileService, "delete" | "temporaryDirectory">;

/** Deletes a temporary file, with the folder of its own that a copy has. Other files are left alone. */
export async function deleteTemporary(path: string, files: Files = platform().files): Promise<void> {
  const { temporaryDirectory } = files;
  if (!path.startsWith(`${temporaryDirectory}/`)) return;
  const [entry = ""] = path.slice(temporaryDirectory.length + 1).split("/");
  const isCopy = entry.startsWith("upload-");
  await files.delete(isCopy ? `${temporaryDirectory}/${entry}` : path).catch(reportError);
}
