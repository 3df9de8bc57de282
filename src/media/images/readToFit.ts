/** Draws a picture as large as the window shows it: whole photos of a phone take far more memory than that. */
export async function readToFit(address: string, signal: AbortSignal): Promise<ImageBitmap> {
  const file = await fetch(address, { signal });
  if (!file.ok) throw new Error(`There is no picture at ${address}`);
  const content = await file.blob();
  const whole = await sizeOf(address);
  signal.throwIfAborted();
  const fit = Math.min(
    1,
    (innerWidth * devicePixelRatio) / whole.width,
    (innerHeight * devicePixelRatio) / whole.height,
  );
  if (fit === 1) return createImageBitmap(content);
  return createImageBitmap(content, {
    resizeWidth: Math.max(1, Math.ceil(whole.width * fit)),
    resizeHeight: Math.max(1, Math.ceil(whole.height * fit)),
    resizeQuality: "high",
  });
}

/** Loading a picture reads its size; it is decoded only when it is drawn. */
function sizeOf(address: string): Promise<{ width: number; height: number }> {
  return new Promise((resolve, reject) => {
    const picture = new Image();
    picture.onload = () => resolve({ width: picture.naturalWidth, height: picture.naturalHeight });
    picture.onerror = () => reject(new Error("This file is no picture"));
    picture.src = address;
  });
}
