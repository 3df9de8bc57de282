import type { NamedFile } from "../../../protocol/NativeChannels.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { platform } from "../../platform/Platform.ts";

/** Shows a received file outside the program, with whatever the desktop has for it. */
export async function openDocument(file: NamedFile): Promise<void> {
  const isOpen = await platform().channels["zelk/documents"].open(file);
  if (!isOpen) showToast("fileDetailNoAppCanOpenFile");
}
