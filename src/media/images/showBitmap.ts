/** Gives a canvas the size and the pixels of a picture, which is used up. */
export function showBitmap(canvas: HTMLCanvasElement, bitmap: ImageBitmap): void {
  canvas.width = bitmap.width;
  canvas.height = bitmap.height;
  // Handed over without drawing, a photo that says how to turn it would lie on its side.
  canvas.getContext("2d")!.drawImage(bitmap, 0, 0);
  bitmap.close();
}
