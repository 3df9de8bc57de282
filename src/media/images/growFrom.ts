import { type Rect, rectInside } from "../../base/logicalPixels.ts";
import { prefersStillness } from "../../base/prefersStillness.ts";

/**
 * Lets a page grow out of the view that shows its picture already, cropped as it may be. Resolves when it stands;
 * at once when there is no such picture, or the user wants no movement.
 */
export async function growFrom(from: Element | undefined, stage: HTMLElement, page: Element): Promise<void> {
  const picture = from?.querySelector("img");
  if (!from || !picture?.naturalWidth || prefersStillness().matches) return;
  // The picture is there already: only what is around it fades in.
  for (const fade of stage.getAnimations()) fade.finish();
  const { width, height } = rectInside(stage, stage);
  const fit = Math.min(width / picture.naturalWidth, height / picture.naturalHeight);
  const origin = rectInside(stage, from);
  const scale = Math.max(
    origin.width / (picture.naturalWidth * fit),
    origin.height / (picture.naturalHeight * fit),
  );
  const x = origin.x + origin.width / 2 - width / 2;
  const y = origin.y + origin.height / 2 - height / 2;
  const movement = page.animate(
    [
      {
        transform: `translate(${x}px, ${y}px) scale(${scale})`,
        clipPath: cropTo(origin, scale, width, height),
      },
      { transform: "none", clipPath: "inset(0)" },
    ],
    { duration: 220, easing: "cubic-bezier(0.215, 0.61, 0.355, 1)" },
  );
  await movement.finished.catch(() => {});
}

function cropTo(origin: Rect, scale: number, width: number, height: number): string {
  const across = Math.max(0, (width - origin.width / scale) / 2);
  const down = Math.max(0, (height - origin.height / scale) / 2);
  return `inset(${down}px ${across}px)`;
}
