import { heicFacts } from "./heicFacts.ts";

/** Photos of many phones, which browsers can't read. The decoder is large, and loaded when the first such file comes. */
export async function decodeHeic(file: Blob): Promise<ImageBitmap> {
  const { default: open } = await import("libheif-js/libheif-wasm/libheif-bundle.mjs");
  const images = new (open().HeifDecoder)().decode(await file.arrayBuffer());
  try {
    const image = images.find((one) => one.is_primary()) ?? images[0];
    if (!image) throw new Error("There is no picture in this file");
    // It hands out the numbers as they are in the file.
    const colorSpace = (await heicFacts(file))?.hasWideColors ? "display-p3" : "srgb";
    const pixels = new ImageData(image.get_width(), image.get_height(), { colorSpace });
    await new Promise<void>((resolve, reject) => {
      image.display(pixels, (done) => (done ? resolve() : reject(new Error("This picture is damaged"))));
    });
    return await createImageBitmap(pixels);
  } finally {
    for (const image of images) image.free();
  }
}
