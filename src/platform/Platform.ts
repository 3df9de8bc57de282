import type { BuildSettings } from "../../protocol/BuildSettings.ts";
import type { FileEntry } from "../../protocol/HostServices.ts";
import type { NativeChannels } from "../../protocol/NativeChannels.ts";
import type { BroadcastView } from "../base/Broadcast.ts";
import type { FileStreams } from "./FileStreams.ts";
import type { Preferences } from "./Preferences.ts";
import type { WebServices } from "./WebServices.ts";

export type { BearerService, BuildSettings } from "../../protocol/BuildSettings.ts";
export type { FileEntry, HttpOptions, HttpRequest, HttpResponse } from "../../protocol/HostServices.ts";

export interface TakeInOptions {
  /** How much of it is there, from 0 to 1. */
  readonly onProgress?: (fraction: number) => void;
  /** Gives up and leaves nothing, unless the copy was made by then: its path comes all the same. */
  readonly signal?: AbortSignal;
}

/** Files that the program keeps itself. Paths are those the host gave out; others are refused. */
export interface FileService {
  /** Where TDLib's databases and the program's caches live. */
  readonly applicationSupportDirectory: string;
  /** Where things live that the user may want to keep, such as session backups. */
  readonly documentsDirectory: string;
  readonly temporaryDirectory: string;
  exists(path: string): Promise<boolean>;
  /** Names of the entries directly inside; an absent directory has none. */
  list(directory: string): Promise<FileEntry[]>;
  /** At most `length` bytes from the start when given. Fails when there is no such file. */
  readBytes(path: string, length?: number): Promise<Uint8Array>;
  readText(path: string): Promise<string>;
  /** Whole or not at all, private to the user; missing parents are made. */
  write(path: string, content: string | Uint8Array): Promise<void>;
  /** Copies a file that the user picked or dropped into the temporary directory; gives its path there. */
  takeIn(content: Blob, name: string, options?: TakeInOptions): Promise<string>;
  rename(from: string, to: string): Promise<void>;
  makeDirectory(path: string): Promise<void>;
  /** A file or a directory with its contents; links are not followed, absence is no error. */
  delete(path: string): Promise<void>;
}

/** What the program knows of the machine it runs on. */
export interface DeviceInfo {
  /** Such as "de_DE"; empty when unknown. */
  readonly localeName: string;
  readonly systemVersion: string;
}

/** Leaves the program for a web page, a mail or a call; any other kind of link is refused. */
type OpenExternal = (url: string) => Promise<void>;

/** Everything the program has from the machine, as the host offers it. */
export interface Platform {
  readonly preferences: Preferences;
  readonly files: FileService;
  readonly streams: FileStreams;
  readonly http: WebServices;
  readonly device: DeviceInfo;
  readonly settings: BuildSettings;
  /** The machine is in another network, or was asleep: old connections may be dead. */
  readonly networkChanges: BroadcastView<void>;
  readonly channels: NativeChannels;
  readonly openExternal: OpenExternal;
}

let installed: Platform | null = null;

export function installPlatform(next: Platform): void {
  installed = next;
}

/** The platform of this run. Installed before the first model is made. */
export function platform(): Platform {
  if (!installed) throw new Error("The platform is not installed yet");
  return installed;
}
