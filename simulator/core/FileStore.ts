/** Where the simulator keeps files: a real disk for the program, memory for tests. */
export interface FileStore {
  read(path: string): Promise<Uint8Array | null>;
  write(path: string, bytes: Uint8Array): Promise<void>;
  /** Puts bytes into a file that may have holes: what was never written reads as zeros. */
  writePart(path: string, bytes: Uint8Array, offset: number): Promise<void>;
  remove(path: string): Promise<void>;
  /** A film's first picture as a JPEG file; null, or absent, where nothing can make it. */
  firstPicture?(path: string): Promise<Uint8Array | null>;
}

export class MemoryFileStore implements FileStore {
  private readonly files = new Map<string, Uint8Array>();

  async read(path: string): Promise<Uint8Array | null> {
    return this.files.get(path) ?? null;
  }

  async write(path: string, bytes: Uint8Array): Promise<void> {
    this.files.set(path, bytes);
  }

  async writePart(path: string, bytes: Uint8Array, offset: number): Promise<void> {
    const present = this.files.get(path) ?? new Uint8Array();
    const end = offset + bytes.length;
    const file = end > present.length ? new Uint8Array(end) : present;
    if (file !== present) file.set(present);
    file.set(bytes, offset);
    this.files.set(path, file);
  }

  async remove(path: string): Promise<void> {
    this.files.delete(path);
  }
}
