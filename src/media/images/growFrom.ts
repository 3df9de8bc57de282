import { type Rect, rectInside } from "../../base/logicalPixels.ts";

/**
 * Lets a page grow out of the view that shows its picture already, cropped as it may be. Resolves when it stands;
 * at once when there is no such picture, or the user wants no movement.
 */
export async function growFrom(from: Element | undefined, stage: HTMLElement, page: Element): Promise<void> {
  const picture = from?.querySelector("img");
  if (!from || !picture?.naturalWidth || matchMedia("(prefers-reduced-motion: reduce)").matches) return;
  // The picture is there already: only what is around it fades in.
  for (const fade of stage.getAnimations()) fade.finish();
  const { width, height } = rectInside(stage, stage);
  const fit = Math.min(width / picture.naturalWidth, height / picture.naturalHeight);
  const place = rectInside(stage, from);
  const scale = Math.max(
    place.width / (picture.naturalWidth * fit),
    place.height / (picture.naturalHeight * fit),
  );
  const x = place.x + place.width / 2 - width / 2;
  const y = place.y + place.height / 2 - height / 2;
  const movement = page.animate(
    [
      {
        transform: `translate(${x}px, ${y}px) scale(${scale})`,
        clipPath: cropTo(place, scale, width, height),
      },
      { transform: "none", clipPath: "inset(0)" },
    ],
    { duration: 220, easing: "cubic-bezier(0.215, 0.61, 0.355, 1)" },
  );
  await movement.finished.catch(() => {});
}

function cropTo(place: Rect, scale: number, width: number, height: number): string {
  const across = Math.max(0, (width - place.width / scale) / 2);
  const down = Math.max(0, (height - place.height / scale) / 2);
  return `inset(${down}px ${across}px)`;
}
