import { BufferTarget, CanvasSource, Mp4OutputFormat, Output, QUALITY_HIGH } from "mediabunny";

const longestSide = 1280;
/** Of a frame that doesn't say how long it is seen, in seconds. */
const usualSeconds = 0.1;

/** Makes a silent film of a moving picture; undefined for one that never changes. Fails where the browser can't. */
export async function makeFilm(address: string, type: string): Promise<Blob | undefined> {
  const decoder = new ImageDecoder({ data: await (await fetch(address)).arrayBuffer(), type });
  try {
    await Promise.all([decoder.tracks.ready, decoder.completed]);
    const count = decoder.tracks.selectedTrack!.frameCount;
    if (count < 2) return undefined;
    const first = (await decoder.decode()).image;
    const scale = Math.min(1, longestSide / Math.max(first.displayWidth, first.displayHeight));
    // Films have no odd sides.
    const side = (length: number) => Math.max(2, Math.round(length * scale) & ~1);
    const canvas = new OffscreenCanvas(side(first.displayWidth), side(first.displayHeight));
    first.close();
    const context = canvas.getContext("2d", { alpha: false })!;
    const target = new BufferTarget();
    const output = new Output({ format: new Mp4OutputFormat({ fastStart: "in-memory" }), target });
    const source = new CanvasSource(canvas, { codec: "avc", bitrate: QUALITY_HIGH });
    output.addVideoTrack(source);
    await output.start();
    let seconds = 0;
    for (let frameIndex = 0; frameIndex < count; frameIndex++) {
      const { image } = await decoder.decode({ frameIndex });
      // Behind what is transparent.
      context.fillStyle = "#fff";
      context.fillRect(0, 0, canvas.width, canvas.height);
      context.drawImage(image, 0, 0, canvas.width, canvas.height);
      const duration = image.duration ? image.duration / 1_000_000 : usualSeconds;
      image.close();
      await source.add(seconds, duration);
      seconds += duration;
    }
    await output.finalize();
    return new Blob([target.buffer!], { type: "video/mp4" });
  } finally {
    decoder.close();
  }
}
