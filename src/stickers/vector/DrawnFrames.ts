const maxBytes = 64 * 1024 * 1024;
/** Larger pictures fill the memory within seconds, and few of them move at a time. */
const maxPictureBytes = 32 * 1024;

/** Pictures of small stickers: dozens of them move at a time, and after one round everything has been drawn. */
export class DrawnFrames {
  private readonly pictures = new Map<number, Map<number, Uint8Array>>();
  private bytes = 0;

  get(id: number, frame: number): Uint8Array | undefined {
    return this.pictures.get(id)?.get(frame);
  }

  keep(id: number, frame: number, picture: Uint8Array): void {
    if (picture.length > maxPictureBytes || this.bytes + picture.length > maxBytes) return;
    const frames = this.pictures.get(id) ?? new Map<number, Uint8Array>();
    this.pictures.set(id, frames.set(frame, picture.slice()));
    this.bytes += picture.length;
  }

  forget(id: number): void {
    for (const picture of this.pictures.get(id)?.values() ?? []) this.bytes -= picture.length;
    this.pictures.delete(id);
  }
}
