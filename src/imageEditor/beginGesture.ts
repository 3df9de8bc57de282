/*
 * Turns the press of a pointer into a gesture for the chosen tool: dragging the crop, placing a
 * text or drawing a stroke. Later movements and the lifting go to the callbacks it returns. The
 * editor must have its picture by then.
 */
import { dragCrop, gripAt } from "./crop/crop.ts";
import type { ImageEditor } from "./ImageEditor.ts";
import type { PictureOnScreen } from "./PictureOnScreen.ts";
import { writeText } from "./writeText.ts";

/** What a finger does until it is lifted. */
export interface EditGesture {
  readonly pointerId: number;
  readonly move?: (event: PointerEvent) => void;
  readonly end?: (isWanted: boolean) => void;
}

const colors = { mask: "#000", draw: "#ff3b30" };

/** Null where there is nothing to work on. The picture can lie elsewhere at each movement. */
export function beginGesture(
  editor: ImageEditor,
  onScreen: () => PictureOnScreen,
  event: PointerEvent,
): EditGesture | null {
  const { pointerId } = event;
  const { tool, crop, size, isAvatar } = editor;
  const { drawing } = editor.picture!;
  const screen = onScreen();
  const start = screen.pointOf(event);
  if (tool === "crop") {
    // `gripAt` measures in pixels of the screen, so a corner is as easy to hit at any scale.
    const at = { x: start.x / screen.scale, y: start.y / screen.scale };
    const grip = gripAt(at, screen.onScreen(crop));
    if (!grip) return null;
    return {
      pointerId,
      move: (moved) => {
        const to = onScreen().pointOf(moved);
        // Counted from the crop at the start, not the latest one, so a drag beyond an edge and
        // back loses nothing.
        editor.setCrop(dragCrop(crop, grip, { x: to.x - start.x, y: to.y - start.y }, size, isAvatar));
      },
    };
  }
  if (!screen.holds(start)) return null;
  if (tool === "text")
    return { pointerId, end: (isWanted) => isWanted && void writeText(editor, start, screen.scale) };
  // A width of 8 at a scale of 3 becomes 24 pixels of the picture, which look like 8 on screen.
  drawing.beginStroke(colors[tool], editor.widths[tool] * screen.scale, editor.unturned(start));
  return {
    pointerId,
    move: (moved) => {
      const now = onScreen();
      // A fast hand makes several steps within one frame.
      const steps = moved.getCoalescedEvents().map((step) => now.pointOf(step));
      drawing.extendStroke(steps.filter((step) => now.holds(step)).map((step) => editor.unturned(step)));
    },
    end: () => drawing.endStroke(),
  };
}
