import type { ReadablePart } from "../../protocol/HostServices.ts";
import type { Disposable } from "../base/Disposable.ts";

/** A file that can be read while it is being downloaded. */
export interface StreamedFile {
  /**
   * Where the bytes lie from `start` on, once the first of them is there; null when it doesn't come or nobody wants it
   * any more. `end` is the last byte that will be wanted.
   */
  read(start: number, end: number, signal: AbortSignal): Promise<ReadablePart | null>;
}

export interface FileAddress extends Disposable {
  readonly address: string;
}

/** Gives players addresses of files that are not complete yet. */
export interface FileStreams {
  open(file: StreamedFile, size: number): FileAddress;
  /** The same film in a format that every browser plays; otherwise why there is none. */
  convert(film: FileAddress, onlyWithSound: boolean): Promise<FileAddress | "noConverter" | "unreadable">;
}
