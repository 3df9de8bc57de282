import jsQR from "jsqr";
import type { Locator } from "playwright-core";
import { restingBox } from "./restingBox.ts";

/** A QR code needs some of its ground around it. */
const margin = 12;

/** Reads a QR code off a picture of the screen, as the camera of another device does. */
export async function scanCode(code: Locator): Promise<string | undefined> {
  const page = code.page();
  const { x, y, width, height } = await restingBox(code);
  const clip = { x: x - margin, y: y - margin, width: width + 2 * margin, height: height + 2 * margin };
  const picture = (await page.screenshot({ clip })).toString("base64");
  const seen = await page.evaluate(async (data) => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob());
    const canvas = new OffscreenCanvas(image.width, image.height);
    const context = canvas.getContext("2d")!;
    context.drawImage(image, 0, 0);
    const { data: pixels } = context.getImageData(0, 0, image.width, image.height);
    return { pixels: Array.from(pixels), width: image.width, height: image.height };
  }, picture);
  return jsQR(new Uint8ClampedArray(seen.pixels), seen.width, seen.height)?.data;
}
