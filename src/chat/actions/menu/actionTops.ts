import type { Rect } from "../../../base/logicalPixels.ts";

const margin = 8;
const gap = 8;

interface ActionHeights {
  /** 0 when there is none. */
  readonly reactions: number;
  readonly menu: number;
}

/**
 * Where the reactions and the menu of a message begin: below the message, else above it, else over its middle,
 * always inside the screen.
 */
export function actionTops(
  screenHeight: number,
  message: Pick<Rect, "y" | "height"> | undefined,
  { reactions, menu }: ActionHeights,
): { reactions: number; menu: number } {
  const between = reactions > 0 && menu > 0 ? gap : 0;
  const total = reactions + between + menu;
  const lowest = screenHeight - margin - total;
  const inside = (top: number) => Math.max(margin, Math.min(top, lowest));
  const top = () => {
    if (!message) return inside((screenHeight - total) / 2);
    const below = message.y + message.height + gap;
    if (below <= lowest) return inside(below);
    const above = message.y - gap - total;
    return above >= margin ? inside(above) : inside(message.y + (message.height - total) / 2);
  };
  const y = top();
  return { reactions: y, menu: y + reactions + between };
}
