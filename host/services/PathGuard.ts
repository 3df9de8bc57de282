import { realpathSync } from "node:fs";
import { basename, dirname, isAbsolute, join, normalize, sep } from "node:path";

/**
 * Lets through only paths inside the given folders, whatever links they hold. One with "." or ".." came of a name that is
 * none, and would lead to another folder of the program.
 */
export class PathGuard {
  private readonly roots: string[];

  constructor(roots: readonly string[]) {
    this.roots = roots.map((root) => realpathSync(root));
  }

  /** The path with every link on the way to it resolved; the entry itself may be absent. Fails outside. */
  check(path: string): string {
    if (!isPlain(path)) throw refused(path);
    const real = realOf(normalize(path));
    if (!this.roots.some((root) => isWithin(real, root))) throw refused(path);
    return real;
  }

  /** The same for what is deleted or replaced: the entry itself may be a link, and is not followed. */
  checkEntry(path: string): string {
    if (!isPlain(path) || path.endsWith("/")) throw refused(path);
    const real = join(this.check(dirname(path)), basename(path));
    if (this.roots.includes(real)) throw refused(path);
    return real;
  }
}

export function isWithin(path: string, folder: string): boolean {
  return path === folder || path.startsWith(folder.endsWith(sep) ? folder : folder + sep);
}

function isPlain(path: string): boolean {
  return isAbsolute(path) && !path.includes("\0") && !/\/\.{1,2}(\/|$)/.test(path);
}

function realOf(path: string): string {
  try {
    return realpathSync(path);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "ENOENT" || dirname(path) === path) throw error;
    return join(realOf(dirname(path)), basename(path));
  }
}

function refused(path: string): Error {
  return new Error(`This path is not the program's: ${path}`);
}
