import { withTimeout } from "../../base/timing.ts";
import { fileFormat } from "../files/fileFormat.ts";
import { decodeHeic } from "./decodeHeic.ts";

/** What there is of a file comes at once, or never: first what it says of itself, then its pixels. */
const headMs = 1000;
const pixelsMs = 5000;

const types: Readonly<Record<string, string>> = {
  jpg: "image/jpeg",
  png: "image/png",
  webp: "image/webp",
  bmp: "image/bmp",
};

/** A picture file's pixels, upright. For workers: a large photo takes most of a second. */
export async function decodePicture(file: Blob): Promise<ImageBitmap> {
  const { ending = "", kind } = (await fileFormat(file)) ?? {};
  if (kind === "document") throw new Error("It is too large to look at");
  if (ending === "heic") return decodeHeic(file);
  return createImageBitmap(file).catch((error) => {
    const type = types[ending];
    if (!type) throw error;
    return decodeBeginning(file, type);
  });
}

/** As browsers show a picture whose file broke off. */
async function decodeBeginning(file: Blob, type: string): Promise<ImageBitmap> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  // It never ends: so what is missing could still come, and isn't asked for.
  const data = new ReadableStream({ start: (stream) => stream.enqueue(bytes) });
  const decoder = new ImageDecoder({ data, type });
  try {
    await withTimeout(decoder.tracks.ready, headMs);
    const { image } = await withTimeout(decoder.decode({ completeFramesOnly: false }), pixelsMs);
    const picture = await createImageBitmap(image);
    image.close();
    return picture;
  } finally {
    decoder.close();
  }
}
