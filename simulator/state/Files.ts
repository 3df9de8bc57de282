import type * as td from "../../protocol/generated/td.ts";
import type { FileStore } from "../core/FileStore.ts";
import { make } from "../core/make.ts";
import { refuse } from "../core/requests.ts";
import type { Scheduler } from "../core/Scheduler.ts";
import type { ServerPlan } from "../core/ServerLine.ts";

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

interface FileEntry {
  readonly file: td.file;
  readonly source: FileSource;
  download?: Promise<void>;
}

const downloadSteps = 5;

/**
 * The files of an account. A `file` object stays the same object for its whole life and is changed in
 * place, so that each message that holds it leaves with the file's present state.
 */
export class Files {
  private readonly byKey = new Map<string, td.file>();
  private readonly byId = new Map<number, FileEntry>();
  private nextId = 1;

  constructor(
    private readonly directory: string,
    private readonly store: FileStore,
    private readonly scheduler: Scheduler,
    private readonly emit: (update: td.Update) => void,
    /** How the next file fares on its way. */
    private readonly plan: () => ServerPlan,
  ) {}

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
    this.byId.set(id, { file, source });
    return file;
  }

  /** A file of the user's own, to be sent. */
  async ofDisk(path: string): Promise<td.file> {
    const bytes = await this.store.read(path);
    if (!bytes) return refuse(400, "Can't find real file path");
    const size = bytes.length;
    const name = path.split(/[\\/]/).at(-1) ?? path;
    const file = this.add({ key: `local:${path}`, folder: "documents", name, size, bytes: () => bytes });
    if (!file.local.is_downloading_completed) {
      file.local = { ...file.local, path, is_downloading_completed: true, downloaded_size: size };
      file.remote = { ...file.remote, is_uploading_completed: false, uploaded_size: 0 };
    }
    return file;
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

  /** Starts a download, or joins the one that runs; the promise is kept when it has ended. */
  download(id: number): Promise<void> {
    const entry = this.entry(id);
    if (entry.file.local.is_downloading_completed) return Promise.resolve();
    entry.download ??= this.fetch(entry);
    return entry.download;
  }

  private async fetch(entry: FileEntry): Promise<void> {
    const { file, source } = entry;
    const { milliseconds: total, refusal } = this.plan();
    this.change(file, { is_downloading_active: true });
    const path = `${this.directory}/${source.folder}/${source.name}`;
    const present = await this.store.read(path);
    const run = entry.download;
    if (!run) return;
    const bytes = present ?? (refusal ? null : await source.bytes());
    if (!present && total > 0) {
      for (let step = 1; step < downloadSteps; step++) {
        await this.scheduler.wait(total / downloadSteps);
        if (entry.download !== run) return;
        const done = Math.floor((file.size * step) / downloadSteps);
        this.change(file, { downloaded_prefix_size: done, downloaded_size: done });
      }
    }
    if (entry.download !== run) return;
    if (!bytes) return this.cancel(file.id);
    if (!present) await this.store.write(path, bytes);
    if (entry.download !== run) return;
    entry.download = undefined;
    file.size = bytes.length;
    this.change(file, {
      path,
      is_downloading_active: false,
      is_downloading_completed: true,
      can_be_deleted: true,
      downloaded_prefix_size: bytes.length,
      downloaded_size: bytes.length,
    });
  }

  cancel(id: number): void {
    const entry = this.entry(id);
    if (!entry.download) return;
    entry.download = undefined;
    this.change(entry.file, { is_downloading_active: false });
  }

  async forget(id: number): Promise<void> {
    const { file } = this.entry(id);
    if (file.local.path && file.local.can_be_deleted) await this.store.remove(file.local.path);
    file.local = make<td.localFile>({ "@type": "localFile", can_be_downloaded: true });
    this.emit({ "@type": "updateFile", file });
  }

  /** Moves an outgoing file to the server in steps. */
  async upload(file: td.file): Promise<void> {
    if (file.remote.is_uploading_completed) return;
    const { milliseconds: total } = this.plan();
    for (let step = 1; step <= downloadSteps; step++) {
      if (total > 0) await this.scheduler.wait(total / downloadSteps);
      const done = step === downloadSteps;
      file.remote = {
        ...file.remote,
        is_uploading_active: !done,
        is_uploading_completed: done,
        uploaded_size: Math.floor((file.size * step) / downloadSteps),
      };
      this.emit({ "@type": "updateFile", file });
    }
  }

  /** Only a request to download it shows that a file that was sent from the disk isn't there any more. */
  async noticeLoss(id: number): Promise<void> {
    const { path, is_downloading_completed, can_be_deleted } = this.entry(id).file.local;
    const isSent = is_downloading_completed && !can_be_deleted;
    if (isSent && !(await this.store.read(path))) await this.forget(id);
  }

  downloaded(): td.file[] {
    return [...this.byId.values()].map(({ file }) => file).filter((file) => file.local.can_be_deleted);
  }

  private change(file: td.file, change: Partial<td.localFile>): void {
    file.local = { ...file.local, ...change };
    this.emit({ "@type": "updateFile", file });
  }

  private entry(id: number) {
    return this.byId.get(id) ?? refuse(400, "File not found");
  }
}
