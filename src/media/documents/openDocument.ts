import { showToast } from "../../components/overlay/showToast.ts";
import { platform } from "../../platform/Platform.ts";

/** Shows a received file outside the program, with whatever the desktop has for it. */
export async function openDocument(path: string): Promise<void> {
  const isOpen = await platform().channels["zelk/documents"].open(path);
  if (!isOpen) showToast("fileDetailNoAppCanOpenFile");
}
