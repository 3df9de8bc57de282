const brands = /^(heic|heix|heim|heis|hevc|hevx|mif1|msf1)$/;

/** Photos of many phones, which browsers can't read. */
export async function isHeic(file: Blob): Promise<boolean> {
  const start = await file.slice(4, 12).text();
  return start.startsWith("ftyp") && brands.test(start.slice(4));
}

/** The decoder is large, and loaded when the first such file comes. */
export async function decodeHeic(file: Blob): Promise<ImageBitmap> {
  const { default: open } = await import("libheif-js/libheif-wasm/libheif-bundle.mjs");
  const images = new (open().HeifDecoder)().decode(await file.arrayBuffer());
  try {
    const image = images.find((one) => one.is_primary()) ?? images[0];
    if (!image) throw new Error("There is no picture in this file");
    const pixels = new ImageData(image.get_width(), image.get_height());
    await new Promise<void>((resolve, reject) => {
      image.display(pixels, (done) => (done ? resolve() : reject(new Error("This picture is damaged"))));
    });
    return await createImageBitmap(pixels);
  } finally {
    for (const image of images) image.free();
  }
}
