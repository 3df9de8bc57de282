import { decodePicture } from "../../media/images/decodePicture.ts";
import { drawEdits } from "./drawEdits.ts";
import type { FromWorker, ToWorker, WorkerTasks } from "./messages.ts";

// To the types this worker is a window, whose messages take other arguments.
const page = self as unknown as {
  postMessage(message: FromWorker, transfer?: Transferable[]): void;
};

let file: Blob;

const tasks: WorkerTasks = {
  async open(opened, longestSide) {
    file = opened;
    const picture = await decodePicture(file);
    const { width, height } = picture;
    const scale = longestSide / Math.max(width, height);
    if (scale >= 1) return { width, height, preview: picture };
    const preview = await createImageBitmap(picture, {
      resizeWidth: Math.ceil(width * scale),
      resizeHeight: Math.ceil(height * scale),
      resizeQuality: "high",
    });
    picture.close();
    return { width, height, preview };
  },

  async save(edits) {
    // Not kept meanwhile: it takes four bytes for each pixel.
    const picture = await decodePicture(file);
    const canvas = drawEdits(picture, edits);
    picture.close();
    return canvas.convertToBlob({ type: "image/jpeg", quality: 0.9 });
  },
};

self.onmessage = async ({ data }: MessageEvent<ToWorker>) => {
  try {
    if (data.task === "open") {
      const result = await tasks.open(...data.input);
      page.postMessage({ result }, [result.preview]);
    } else page.postMessage({ result: await tasks.save(...data.input) });
  } catch (error) {
    // Not every error can be sent.
    page.postMessage({ error: String(error) });
  }
};
