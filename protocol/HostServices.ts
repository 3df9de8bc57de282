import type { BearerService, BuildSettings } from "./BuildSettings.ts";
import type { DoorName } from "./doors.ts";

export type PreferenceValue = boolean | number | string | readonly string[];
/** Changed values by key; null removes the key. */
export type PreferenceChanges = Record<string, PreferenceValue | null>;

export interface FileEntry {
  name: string;
  isDirectory: boolean;
  size: number;
  modifiedMs: number;
}

export interface HttpRequest {
  /** On whose behalf another server is asked. */
  door: DoorName;
  url: string;
  method?: "GET" | "POST";
  headers?: Record<string, string>;
  body?: string;
  /**
   * Names a secret of the build that the host sends as bearer token. The page never sees it, and the
   * host adds it only for addresses of the service that the secret belongs to.
   */
  bearer?: BearerService;
  /** 30 s when not given. */
  timeoutMs?: number;
  /** The time limit holds for reaching the head of the answer and for its body, each by itself. */
  isLimitedByPhase?: boolean;
  /** The answer is cut off with an error beyond this size. */
  maxBytes: number;
  /**
   * For answers that cost money. The request goes on without its page, and whoever asks under the same name within some
   * minutes gets its answer.
   */
  keepAs?: string;
}

export interface HttpResponse {
  status: number;
  bytes: Uint8Array;
}

/** How a request that takes long is followed and given up. */
export interface HttpOptions {
  /** How much of the answer is there, from 0 to 1, as far as the server says how much there will be. */
  readonly onProgress?: (fraction: number) => void;
  readonly signal?: AbortSignal;
}

export type ConvertedFilm =
  /** It is served under "film/NAME/". */
  { readonly name: string } | { readonly failure: "noConverter" | "unreadable" };

/** What the host does for the page, by name. Arguments and results cross the socket as `packMessage` has it. */
export interface HostServices {
  "preferences.write"(changes: PreferenceChanges): Promise<void>;
  "files.exists"(path: string): Promise<boolean>;
  "files.list"(directory: string): Promise<FileEntry[]>;
  "files.read"(path: string, length?: number): Promise<Uint8Array>;
  "files.write"(path: string, content: string | Uint8Array): Promise<void>;
  "files.rename"(from: string, to: string): Promise<void>;
  "files.makeDirectory"(path: string): Promise<void>;
  "files.delete"(path: string): Promise<void>;
  /** The options stay on the host's side: `cancelled` and `progress` stand for them on the socket. */
  "http.request"(request: HttpRequest, options?: HttpOptions): Promise<HttpResponse>;
  "channels.invoke"(channel: string, method: string, args: unknown): Promise<unknown>;
  /** Turns a film that the page streams into a format that every browser plays, while it is watched. */
  "films.convert"(stream: string, size: number, onlyWithSound: boolean): Promise<ConvertedFilm>;
  "films.close"(name: string): Promise<void>;
  /** False when this machine has no program for it; the page then opens the address by itself. */
  openExternal(url: string): Promise<boolean>;
}

export type HostServiceName = keyof HostServices;

/** The page's first message. A second window must say that it takes the program over from the first. */
export interface Hello {
  readonly takeOver: boolean;
}

/** Everything that the page needs before its first view. */
export interface Welcome {
  /** Names this page's session when it opens the socket to TDLib. */
  readonly sessionId: string;
  readonly preferences: Record<string, PreferenceValue>;
  readonly settings: BuildSettings;
  readonly bearers: readonly BearerService[];
  readonly directories: { readonly support: string; readonly documents: string; readonly temporary: string };
  readonly device: { readonly localeName: string; readonly systemVersion: string };
  readonly hasSessionStrings: boolean;
}

/** The host serves a file that is still being downloaded, and needs to know where its bytes lie. */
export interface WantedPart {
  /** Names the question. */
  readonly id: number;
  readonly stream: string;
  /** First and last byte. */
  readonly start: number;
  readonly end: number;
}

/** From the wanted byte on, this many are there. */
export interface ReadablePart {
  readonly path: string;
  readonly length: number;
}

/** The page's answer, once the first byte is there; null when it doesn't come. */
export interface GivenPart {
  readonly given: number;
  readonly part: ReadablePart | null;
}

export type ServiceRequest = { id: number; name: HostServiceName; args: readonly unknown[] };

/** The page no longer wants the answer to one of its requests. */
export interface CancelledRequest {
  readonly cancelled: number;
}

export type HostMessage =
  | { readonly welcome: Welcome }
  /** Another window has the program open. */
  | { readonly busy: true }
  /** The session is over; the socket closes after this. */
  | { readonly ended: SessionEnd }
  | { readonly wanted: WantedPart }
  /** Whoever wanted the part is gone. */
  | { readonly unwanted: number }
  /** The machine is in another network, or was asleep. */
  | { readonly networkChanged: true }
  /** Of the request with that id. */
  | { readonly progress: number; readonly fraction: number }
  | { readonly id: number; readonly result: unknown }
  | { readonly id: number; readonly error: string };

export type SessionEnd = "takenOver" | "hostStopped" | "libraryStopped" | "libraryMissing" | "diskFull";
