import type { FileEntry, FileService } from "../Platform.ts";

/** Files in memory, for tests. Directories exist while something lies in them or after `makeDirectory`. */
export class MemoryFiles implements FileService {
  readonly applicationSupportDirectory = "/support";
  readonly documentsDirectory = "/documents";
  readonly temporaryDirectory = "/tmp";

  private readonly contents = new Map<string, Uint8Array>();
  private readonly directories = new Set<string>();

  constructor(files: Readonly<Record<string, string | Uint8Array>> = {}) {
    for (const [path, content] of Object.entries(files)) this.put(path, content);
  }

  /** The paths of all files, sorted. */
  get paths(): string[] {
    return [...this.contents.keys()].sort();
  }

  /** What another `MemoryFiles` needs to begin with the same files. */
  snapshot(): Record<string, Uint8Array> {
    return Object.fromEntries(this.contents);
  }

  /** Writes at once, as another program would. */
  put(path: string, content: string | Uint8Array): void {
    this.contents.set(path, typeof content === "string" ? new TextEncoder().encode(content) : content);
    this.addDirectory(parentOf(path));
  }

  async exists(path: string): Promise<boolean> {
    return this.contents.has(path) || this.directories.has(path);
  }

  async list(directory: string): Promise<FileEntry[]> {
    const entry = (path: string, isDirectory: boolean, size: number): FileEntry => ({
      name: path.slice(directory.length + 1),
      isDirectory,
      size,
      modifiedMs: 0,
    });
    return [
      ...[...this.directories].filter((path) => parentOf(path) === directory).map((p) => entry(p, true, 0)),
      ...[...this.contents]
        .filter(([path]) => parentOf(path) === directory)
        .map(([path, bytes]) => entry(path, false, bytes.length)),
    ].sort((a, b) => (a.name < b.name ? -1 : 1));
  }

  async readBytes(path: string, length?: number): Promise<Uint8Array> {
    const bytes = this.contents.get(path);
    if (!bytes) throw new Error(`No such file: ${path}`);
    return bytes.slice(0, length);
  }

  async readText(path: string): Promise<string> {
    return new TextDecoder().decode(await this.readBytes(path));
  }

  async write(path: string, content: string | Uint8Array): Promise<void> {
    this.put(path, content);
  }

  async takeIn(content: Blob, name: string): Promise<string> {
    // In a folder of its own, as in the host: files of one name stay apart.
    const path = `${this.temporaryDirectory}/upload-${crypto.randomUUID()}/${name}`;
    this.put(path, new Uint8Array(await content.arrayBuffer()));
    return path;
  }

  async rename(from: string, to: string): Promise<void> {
    this.put(to, await this.readBytes(from));
    this.contents.delete(from);
  }

  async makeDirectory(path: string): Promise<void> {
    this.addDirectory(path);
  }

  async delete(path: string): Promise<void> {
    const isWithin = (other: string) => other === path || other.startsWith(`${path}/`);
    for (const file of [...this.contents.keys()]) if (isWithin(file)) this.contents.delete(file);
    for (const directory of [...this.directories])
      if (isWithin(directory)) this.directories.delete(directory);
  }

  private addDirectory(path: string): void {
    for (let next = path; next !== ""; next = parentOf(next)) this.directories.add(next);
  }
}

function parentOf(path: string): string {
  return path.slice(0, Math.max(0, path.lastIndexOf("/")));
}
