const maxPictures = 420;
const maxPixels = 20 * 1024 * 1024;
/**
 * A sticker's file may come as its sender made it: a few kilobytes can hold a picture that stops the window for seconds
 * whenever it is drawn. No photo of Telegram's is larger than this.
 */
const largestPicture = 32 * 1024 * 1024;

/**
 * Pictures that the browser has at hand: one of these shows in the very frame in which it is asked for,
 * so a list that is scrolled back, or a better version of a picture, never flashes. The browser itself
 * decodes them near the size at which they are drawn and drops what is out of sight.
 */
export class LoadedPictures {
  private readonly pictures = new Map<string, HTMLImageElement>();
  private readonly loading = new Map<string, Promise<boolean>>();
  private pixels = 0;

  has(address: string): boolean {
    const picture = this.pictures.get(address);
    if (!picture) return false;
    // Moves it to the end: the first are the first to go.
    this.pictures.delete(address);
    this.pictures.set(address, picture);
    return true;
  }

  /** False when there is no such picture or it can't be shown. */
  load(address: string): Promise<boolean> {
    if (this.has(address)) return Promise.resolve(true);
    const running = this.loading.get(address);
    if (running) return running;
    const result = new Promise<boolean>((resolve) => {
      const picture = new Image();
      // Only its size is read by now.
      picture.onload = () => {
        const isShowable = pixelsOf(picture) <= largestPicture;
        if (isShowable) this.keep(address, picture);
        resolve(isShowable);
      };
      picture.onerror = () => resolve(false);
      picture.src = address;
    }).finally(() => this.loading.delete(address));
    this.loading.set(address, result);
    return result;
  }

  private keep(address: string, picture: HTMLImageElement): void {
    this.pictures.set(address, picture);
    this.pixels += pixelsOf(picture);
    for (const [oldest, old] of this.pictures) {
      if (this.pictures.size <= maxPictures && this.pixels <= maxPixels) break;
      if (oldest === address) continue;
      this.pictures.delete(oldest);
      this.pixels -= pixelsOf(old);
    }
  }
}

function pixelsOf(picture: HTMLImageElement): number {
  return picture.naturalWidth * picture.naturalHeight;
}

export const loadedPictures = new LoadedPictures();
