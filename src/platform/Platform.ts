import type { Preferences } from "./Preferences.ts";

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
  rename(from: string, to: string): Promise<void>;
  makeDirectory(path: string): Promise<void>;
  /** A file or a directory with its contents; links are not followed, absence is no error. */
  delete(path: string): Promise<void>;
}

export interface FileEntry {
  name: string;
  isDirectory: boolean;
  size: number;
  modifiedMs: number;
}

export interface HttpRequest {
  url: string;
  method?: "GET" | "POST";
  headers?: Record<string, string>;
  body?: string;
  timeoutMs?: number;
  /** The answer is cut off with an error beyond this size. */
  maxBytes?: number;
}

export interface HttpResponse {
  status: number;
  headers: Record<string, string>;
  bytes: Uint8Array;
}

/** Requests to the outside that the page itself may not make (other origins, secret tokens). */
export interface HttpService {
  request(request: HttpRequest): Promise<HttpResponse>;
}

/** What the program knows of the machine it runs on. */
export interface DeviceInfo {
  /** Such as "de_DE"; empty when unknown. */
  readonly localeName: string;
  readonly systemVersion: string;
}

/** Settings of the build, changed by the settings file or the environment. Absent ones are empty. */
export interface BuildSettings {
  readonly apiId: number;
  readonly apiHash: string;
  readonly [name: string]: string | number | boolean;
}

/** Native facilities that the host answers by channel and method name. */
export interface NativeChannels {
  invoke(channel: string, method: string, args?: unknown): Promise<unknown>;
}

/** Everything the program has from the machine, as the host offers it. */
export interface Platform {
  readonly preferences: Preferences;
  readonly files: FileService;
  readonly http: HttpService;
  readonly device: DeviceInfo;
  readonly settings: BuildSettings;
  readonly channels: NativeChannels;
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
