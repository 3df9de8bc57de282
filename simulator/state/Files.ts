import type * as td from "../../protocol/generated/td.ts";
import { Deferred } from "../../src/base/Deferred.ts";
import type { FileStore } from "../core/FileStore.ts";
import { make } from "../core/make.ts";
import { Refusal, refuse } from "../core/requests.ts";
import type { ServerPlan } from "../core/ServerLine.ts";
import { FileParts } from "./FileParts.ts";

export interface FileSource {
  /** The same key always means the same file. */
  readonly key: string;
  readonly folder:
    | "photos"
    | "videos"
    | "documents"
    | "music"
    | "voice"
    | "stickers"
    | "thumbnails"
    | "animations"
    | "video_notes"
    | "profile_photos"
    | "wallpapers";
  /** Different files of a folder have different names: they outlive the program, their numbers don't. */
  readonly name: string;
  readonly size: number;
  bytes(): Uint8Array | Promise<Uint8Array>;
}

/** Where files come from and go to, and who hears of it. */
interface FileServer {
  emit(update: td.Update): void;
  wait(milliseconds: number): Promise<void>;
  /** How the next file fares on its way. */
  plan(): ServerPlan;
  /** Resolves when the server can be reached. */
  online(): Promise<void>;
}

interface FileEntry {
  readonly file: td.file;
  readonly source: FileSource;
  readonly parts: FileParts;
  download?: Download;
}

/** One request's part of a file on its way; its end is told to all who wait. */
interface Download {
  readonly offset: number;
  readonly limit: number;
  /** Fails when the rest doesn't come. */
  readonly end: Deferred<void>;
}

/** These lie beside the database, and stay when the cache is cleared. */
const lasting: ReadonlySet<string> = new Set(["profile_photos", "stickers", "thumbnails", "wallpapers"]);

const steps = 5;
const stepMs = 100;
/** Larger files take longer in proportion. */
const usualSize = 1024 * 1024;

/**
 * The files of an account. A `file` object stays the same object for its whole life and is changed in
 * place, so that each message that holds it leaves with the file's present state.
 */
export class Files {
  private readonly byKey = new Map<string, td.file>();
  private byId = new Map<number, FileEntry>();
  private nextId = 1;

  constructor(
    private readonly directories: { readonly database: string; readonly files: string },
    private readonly store: FileStore,
    private readonly server: FileServer,
  ) {}

  /** Numbers hold for one run of the library. */
  numberAnew(): void {
    const entries = [...this.byId.values()];
    this.byId = new Map();
    for (const entry of entries.reverse()) {
      entry.file.id = this.nextId++;
      entry.download = undefined;
      this.byId.set(entry.file.id, entry);
    }
  }

  add(source: FileSource): td.file {
    const known = this.byKey.get(source.key);
    if (known) return known;
    const id = this.nextId++;
    const file: td.file = {
      "@type": "file",
      id,
      size: source.size,
      expected_size: source.size,
      local: make<td.localFile>({ "@type": "localFile", can_be_downloaded: true }),
      remote: make<td.remoteFile>({
        "@type": "remoteFile",
        id: `AgACAgQAAx${source.key.replace(/\W/g, "_")}`,
        unique_id: `AQAD${source.key.replace(/\W/g, "_")}`,
        is_uploading_completed: true,
        uploaded_size: source.size,
      }),
    };
    this.byKey.set(source.key, file);
    this.byId.set(id, { file, source, parts: new FileParts(source.size) });
    return file;
  }

  /** A file of the user's own, to be sent. */
  async ofDisk(path: string): Promise<td.file> {
    const bytes = await this.store.read(path);
    if (!bytes) return refuse(400, "Can't find real file path");
    const size = bytes.length;
    // Each prepared photo has the same name, in a folder of its own.
    const name = path.split(/[\\/]/).slice(-2).join("-");
    const file = this.add({ key: `local:${path}`, folder: "documents", name, size, bytes: () => bytes });
    if (!file.local.is_downloading_completed) {
      const here = { path, can_be_downloaded: false, is_downloading_completed: true, downloaded_size: size };
      file.local = { ...file.local, ...here };
      file.remote = { ...file.remote, is_uploading_completed: false, uploaded_size: 0 };
    }
    return file;
  }

  /** One that the user sent earlier. The program may have deleted it since; of its content nothing is left here then. */
  async ofEarlierRun({ local, remote, size }: td.file): Promise<td.file> {
    if (local.path && (await this.store.read(local.path))) return this.ofDisk(local.path);
    const key = `sent:${remote.unique_id}`;
    const bytes = () => refuse(400, "File download has failed or was canceled");
    return this.add({ key, folder: "documents", name: remote.unique_id, size, bytes });
  }

  /** Telegram's own version of a photo that was sent, as one of its sizes. Here it has the same content. */
  version(id: number, type: string): td.file {
    const { source } = this.entry(id);
    const key = `${source.key} ${type}`;
    return this.add({ ...source, key, folder: "photos", name: `${type}-${source.name}` });
  }

  read(path: string): Promise<Uint8Array | null> {
    return this.store.read(path);
  }

  async firstPicture(path: string): Promise<Uint8Array | null> {
    return (await this.store.firstPicture?.(path)) ?? null;
  }

  find(id: number): td.file | undefined {
    return this.byId.get(id)?.file;
  }

  get(id: number): td.file {
    return this.entry(id).file;
  }

  byRemoteId(remoteId: string): td.file | undefined {
    for (const { file } of this.byId.values()) if (file.remote.id === remoteId) return file;
    return undefined;
  }

  /**
   * Downloads a part of the file, to its end when the limit is 0. The promise is kept when it is there. As in TDLib, a
   * file has one download at a time: another part takes the place of the one under way.
   */
  download(id: number, offset = 0, limit = 0): Promise<void> {
    const entry = this.entry(id);
    if (entry.file.local.is_downloading_completed) return Promise.resolve();
    const running = entry.download;
    if (running?.offset === offset && running.limit === limit) return running.end.promise;
    running?.end.reject(new Refusal(200, "Canceled by another downloadFile request"));
    const download: Download = { offset, limit, end: new Deferred() };
    // Not everybody waits for it.
    download.end.promise.catch(() => {});
    entry.download = download;
    this.change(entry, { is_downloading_active: true, download_offset: offset });
    void this.fetch(entry, download).catch(() => this.cancel(id));
    return download.end.promise;
  }

  /** How many bytes are there in a row from this one on. */
  readable(id: number, offset: number): number {
    const { file, parts } = this.entry(id);
    return file.local.is_downloading_completed ? Math.max(0, file.size - offset) : parts.readable(offset);
  }

  private async fetch(entry: FileEntry, download: Download): Promise<void> {
    const { file, source, parts } = entry;
    const { offset, limit } = download;
    const isOver = () => entry.download !== download;
    const directory = this.directories[lasting.has(source.folder) ? "database" : "files"];
    const path = `${directory}/${source.folder}/${source.name}`;
    const present = await this.store.read(path);
    if (isOver()) return;
    if (present) return this.complete(entry, path, present.length);

    const { milliseconds, refusal } = this.server.plan();
    const bytes = await source.bytes();
    const total = milliseconds * Math.max(1, bytes.length / usualSize);
    const missing = parts.missing(offset, limit > 0 ? offset + limit : Number.POSITIVE_INFINITY);
    const perStep = Math.ceil(Math.min(parts.count / steps, (parts.count * stepMs) / total));
    const partial = `${directory}/temp/${file.id}`;
    while (missing.length > 0) {
      const next = missing.splice(0, total > 0 ? perStep : missing.length);
      if (total > 0) await this.server.wait((total * next.length) / parts.count);
      await this.server.online();
      if (isOver()) return;
      if (refusal && missing.length === 0) return this.cancel(file.id);
      while (next.length > 0) {
        // Those in a row at once: in memory each write copies the file.
        const gap = next.findIndex((part, index) => part !== next[0]! + index);
        const row = next.splice(0, gap < 0 ? next.length : gap);
        const { start } = parts.range(row[0]!);
        await this.store.writePart(partial, bytes.subarray(start, parts.range(row.at(-1)!).end), start);
        for (const part of row) parts.add(part);
      }
      if (isOver()) return;
      if (missing.length > 0) this.change(entry, { path: partial });
    }
    if (parts.isComplete) {
      await this.store.write(path, bytes);
      // Whoever asked for another part meanwhile has it too.
      if (parts.isComplete) this.complete(entry, path, bytes.length);
      await this.store.remove(partial);
    } else {
      entry.download = undefined;
      this.change(entry, { path: partial, is_downloading_active: false });
      download.end.resolve();
    }
  }

  private complete(entry: FileEntry, path: string, size: number): void {
    const { download, file } = entry;
    entry.download = undefined;
    file.size = size;
    this.change(entry, {
      path,
      is_downloading_active: false,
      is_downloading_completed: true,
      can_be_deleted: true,
      download_offset: 0,
    });
    download?.end.resolve();
  }

  cancel(id: number): void {
    const entry = this.entry(id);
    const { download } = entry;
    if (!download) return;
    entry.download = undefined;
    this.change(entry, { is_downloading_active: false });
    download.end.reject(new Refusal(400, "File download has failed or was canceled"));
  }

  async forget(id: number): Promise<void> {
    this.cancel(id);
    const { file, parts } = this.entry(id);
    if (file.local.path && file.local.can_be_deleted) await this.store.remove(file.local.path);
    parts.clear();
    file.local = make<td.localFile>({ "@type": "localFile", can_be_downloaded: true });
    this.server.emit({ "@type": "updateFile", file });
  }

  /** Moves an outgoing file to the server in steps. */
  async upload(file: td.file): Promise<void> {
    if (file.remote.is_uploading_completed) return;
    const { milliseconds: total } = this.server.plan();
    for (let step = 1; step <= steps; step++) {
      if (total > 0) await this.server.wait(total / steps);
      const done = step === steps;
      file.remote = {
        ...file.remote,
        is_uploading_active: !done,
        is_uploading_completed: done,
        uploaded_size: Math.floor((file.size * step) / steps),
      };
      if (done) file.local = { ...file.local, can_be_downloaded: true };
      this.server.emit({ "@type": "updateFile", file });
    }
  }

  /** Only a request to download it shows that a file isn't on the disk any more. */
  async noticeLoss(id: number): Promise<void> {
    const { path, is_downloading_completed, can_be_downloaded } = this.entry(id).file.local;
    if (!is_downloading_completed || (await this.store.read(path))) return;
    if (!can_be_downloaded) refuse(400, "Can't download or generate the file");
    await this.forget(id);
  }

  downloaded(): td.file[] {
    return [...this.byId.values()].map(({ file }) => file).filter((file) => file.local.can_be_deleted);
  }

  async clearCache(): Promise<void> {
    for (const { id } of this.downloaded())
      if (!lasting.has(this.entry(id).source.folder)) await this.forget(id);
  }

  private change({ file, parts }: FileEntry, change: Partial<td.localFile>): void {
    const local = { ...file.local, ...change };
    const isHere = local.is_downloading_completed;
    local.downloaded_size = isHere ? file.size : parts.loaded;
    local.downloaded_prefix_size = isHere ? file.size : parts.readable(local.download_offset);
    file.local = local;
    this.server.emit({ "@type": "updateFile", file });
  }

  private entry(id: number) {
    return this.byId.get(id) ?? refuse(400, "File not found");
  }
}
