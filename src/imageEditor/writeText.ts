import type { Point } from "../base/logicalPixels.ts";
import type { ImageEditor } from "./ImageEditor.ts";
import { showTextDialog } from "./showTextDialog.tsx";

/** Asks for a text and puts it at this point of the turned picture. */
export async function writeText(editor: ImageEditor, at: Point, scale: number): Promise<void> {
  const text = (await showTextDialog())?.trim();
  if (!text || editor.isDisposed) return;
  editor.picture!.drawing.write({ text, position: editor.unturned(at), scale, turns: editor.turns });
}
