import type { Locator, Page } from "playwright-core";
import { encodeJpeg } from "../../simulator/media/encodeJpeg.ts";
import { Picture } from "../../simulator/media/Picture.ts";

const colours = ["red", "green", "blue"];

/** A photo of three upright stripes: red, green and blue. */
function flag(width: number, height: number): Buffer {
  const picture = new Picture(width, height);
  for (let pixel = 0; pixel < width * height; pixel++)
    picture.pixels[pixel * 3 + Math.floor(((pixel % width) * 3) / width)] = 200;
  return Buffer.from(encodeJpeg(picture, 95));
}

/** Chooses it as the picture of somebody or something, as it is proposed to be cut. */
export async function chooseFlag(page: Page, button: Locator): Promise<void> {
  const choosing = page.waitForEvent("filechooser");
  await button.click();
  const file = { name: "flag.jpg", mimeType: "image/jpeg", buffer: flag(900, 600) };
  await (await choosing).setFiles(file);
  const editor = page.getByRole("heading", { name: "Crop avatar" });
  await editor.waitFor();
  await page.getByRole("button", { name: "Done" }).last().click();
  await editor.waitFor({ state: "detached" });
}

/** The colours of a picture in a page, from left to right. */
export async function coloursOf(image: Locator): Promise<string[]> {
  const channels = await image.evaluate(async (element) => {
    const shown = element as HTMLImageElement;
    await shown.decode();
    const canvas = new OffscreenCanvas(shown.naturalWidth, 1);
    const context = canvas.getContext("2d")!;
    context.drawImage(shown, 0, -shown.naturalHeight / 2);
    return [0.1, 0.5, 0.9].map((share) => {
      const [red = 0, green = 0, blue = 0] = context.getImageData(share * canvas.width, 0, 1, 1).data;
      return [red, green, blue].findIndex((value) => value > 150);
    });
  });
  return channels.map((channel) => colours[channel] ?? "none");
}
