import type { file } from "../../../protocol/generated/td.ts";
import { Broadcast, type BroadcastView } from "../../base/Broadcast.ts";
import { Deferred } from "../../base/Deferred.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { delay } from "../../base/timing.ts";
import { fileAddress } from "../../platform/fileAddress.ts";
import type { TdAccount } from "../TdAccount.ts";
import { TdError } from "../TdError.ts";
import type { TdRequest } from "../TdObject.ts";
import { FileStream } from "./FileStream.ts";
import { PictureQueue, type PictureWish } from "./PictureQueue.ts";
import { TdFileProgress } from "./TdFileProgress.ts";

type Path = string | undefined;

/** How long a download may stand still. */
const waitLimitMs = 180_000;
const lookMs = 500;

/** The one way in which views get an account's files, by TDLib's ids, which mean something only there. */
export class TdFileCenter {
  private readonly paths = new Map<number, string>();
  private readonly waiters = new Map<number, Set<Deferred<Path>>>();
  private readonly limits = new Map<number, ReturnType<typeof setTimeout>>();
  private readonly progresses = new Map<number, Broadcast<TdFileProgress>>();
  private readonly streams = new Map<number, { readonly file: FileStream; players: number }>();
  private readonly active = new Set<number>();
  /** Files that TDLib was asked for, and whose end we will hear of. */
  private readonly requested = new Set<number>();
  private readonly pictures = new PictureQueue((fileId) => this.load(fileId));
  /** Files of which every byte is here, though TDLib doesn't call them complete yet. */
  private readonly compared = new Set<number>();

  /** By their paths. TDLib's are positive. */
  private readonly ownIds = new Map<string, number>();

  constructor(
    private readonly td: Pick<TdAccount, "ask" | "emitLocalUpdate" | "query" | "updates">,
    private readonly isOnDisk: (path: string) => Promise<boolean>,
  ) {
    td.updates.listen((update) => {
      if (update["@type"] === "updateFile") this.ingest(update.file);
    });
  }

  /**
   * The file's local path, downloaded first if need be; undefined when the download stopped, was
   * cancelled or stood still for too long. Callers that ask for the same file share one download. With a wish it waits for
   * its turn, and is given up if nobody wants it any more by then.
   */
  async path(fileId: number, wish?: PictureWish): Promise<Path> {
    const known = this.paths.get(fileId);
    if (known !== undefined) {
      if (fileId < 0 || (await this.isOnDisk(known))) return known;
      // Somebody cleared the disk behind TDLib's back. It notices when it is asked for the file.
      if (this.paths.get(fileId) === known) this.paths.delete(fileId);
    }
    if (fileId === 0 || wish?.left.aborted) return undefined;
    const result = this.wait(fileId, wish?.left);
    if (this.requested.has(fileId)) this.prolong(fileId);
    else if (wish) this.pictures.add(fileId, wish);
    else {
      this.pictures.end(fileId, false);
      this.load(fileId);
    }
    return result;
  }

  private load(fileId: number): void {
    this.requested.add(fileId);
    this.prolong(fileId);
    this.downloadRest(fileId);
  }

  /** An id for a file that TDLib doesn't have, so that views find it like any other. */
  addOwn(path: string): number {
    const known = this.ownIds.get(path);
    if (known !== undefined) return known;
    const id = -1 - this.ownIds.size;
    this.ownIds.set(path, id);
    this.paths.set(id, path);
    return id;
  }

  /** The path when it is known already; never asks TDLib. */
  cachedPath(fileId: number): Path {
    return this.paths.get(fileId);
  }

  /** The same as an address for a view. */
  async address(fileId: number, wish?: PictureWish): Promise<string | undefined> {
    const path = await this.path(fileId, wish);
    return path === undefined ? undefined : fileAddress(path);
  }

  cachedAddress(fileId: number): string | undefined {
    const path = this.cachedPath(fileId);
    return path === undefined ? undefined : fileAddress(path);
  }

  /** Snapshots of the file's download: the present state soon after the call, then every change. */
  progress(fileId: number): BroadcastView<TdFileProgress> {
    // Later, so that the caller listens by the time the answer arrives.
    queueMicrotask(() => {
      this.ask({ "@type": "getFile", file_id: fileId }).catch(() => {});
    });
    return { listen: (listener) => this.listenTo(fileId, listener) };
  }

  /**
   * Lets a player read the file while it loads. All players of a file share its download; when the last one has
   * disposed of its stream it ends, unless somebody waits for the whole file.
   */
  stream(fileId: number): { readonly file: FileStream } & Disposable {
    const shared = this.streams.get(fileId) ?? {
      file: new FileStream(this.td, fileId, () => {
        if (!this.active.has(fileId)) this.downloadRest(fileId);
      }),
      players: 0,
    };
    this.streams.set(fileId, shared);
    shared.players += 1;
    let isOpen = true;
    return {
      file: shared.file,
      dispose: () => {
        if (!isOpen) return;
        isOpen = false;
        shared.players -= 1;
        if (shared.players > 0) return;
        this.streams.delete(fileId);
        if (this.requested.has(fileId)) void this.download(fileId);
        else if (!this.paths.has(fileId)) this.cancelDownload(fileId);
      },
    };
  }

  cancelDownload(fileId: number): void {
    if (fileId === 0) return;
    void this.td.ask({ "@type": "cancelDownloadFile", file_id: fileId, only_if_pending: false });
    this.active.delete(fileId);
    this.release(fileId, undefined);
    this.progresses.get(fileId)?.add(TdFileProgress.inactive);
  }

  /** For those who wait for the whole file; players that wait for a part of it go first. */
  private downloadRest(fileId: number): void {
    const isFree = !this.streams.get(fileId)?.file.isWaitedFor;
    if (isFree && this.requested.has(fileId)) void this.download(fileId);
  }

  private async download(fileId: number): Promise<void> {
    this.streams.get(fileId)?.file.giveWay();
    try {
      const whole = { priority: 16, offset: 0, limit: 0, synchronous: false };
      await this.ask({ "@type": "downloadFile", file_id: fileId, ...whole });
    } catch (error) {
      // TDLib may refuse and still finish the file for somebody else; without TDLib nothing comes any more.
      if (!(error instanceof TdError)) this.release(fileId, undefined);
      else this.pictures.end(fileId, false);
    }
  }

  private async ask<K extends "downloadFile" | "getFile">(request: TdRequest<K>): Promise<void> {
    this.ingest(await this.td.query(request));
  }

  private ingest(file: file): void {
    const { id: key, local } = file;
    this.progresses.get(key)?.add(progressOf(file));
    this.streams.get(key)?.file.follow(file);
    if (local.is_downloading_completed) {
      this.pictures.end(key, this.active.delete(key));
      if (!local.path) return;
      this.paths.set(key, local.path);
      this.release(key, local.path);
      return;
    }
    // TDLib deleted the file, as it does when its cache is cleared.
    this.paths.delete(key);
    if (local.is_downloading_active) {
      this.active.add(key);
      if (this.waiters.has(key)) this.prolong(key);
      if (isAllHere(file)) void this.lookForEnd(key);
    } else if (this.active.delete(key)) {
      // That was only the part that a player had wanted.
      if (this.streams.get(key)?.file.hasDownload) this.downloadRest(key);
      else this.release(key, undefined);
    }
  }

  /**
   * A file that the disk has already, from another message, TDLib only compares with Telegram's. It doesn't tell when it is
   * done with that.
   */
  private async lookForEnd(key: number): Promise<void> {
    if (this.compared.has(key)) return;
    this.compared.add(key);
    let present: file | undefined;
    do {
      await delay(lookMs);
      const isWaitedFor = this.waiters.has(key);
      present = isWaitedFor
        ? await this.td.query({ "@type": "getFile", file_id: key }).catch(() => undefined)
        : undefined;
    } while (present && isAllHere(present));
    this.compared.delete(key);
    // Lists of files wait for that, too.
    if (present) this.td.emitLocalUpdate({ "@type": "updateFile", file: present });
  }

  private wait(key: number, left?: AbortSignal): Promise<Path> {
    const waiter = new Deferred<Path>();
    const waiters = this.waiters.get(key) ?? new Set();
    this.waiters.set(key, waiters.add(waiter));
    left?.addEventListener("abort", () => {
      if (waiters.delete(waiter)) waiter.resolve(undefined);
    });
    return waiter.promise;
  }

  private prolong(key: number): void {
    clearTimeout(this.limits.get(key));
    this.limits.set(
      key,
      setTimeout(() => this.release(key, undefined), waitLimitMs),
    );
  }

  private release(key: number, path: Path): void {
    const waiters = this.waiters.get(key);
    this.waiters.delete(key);
    clearTimeout(this.limits.get(key));
    this.limits.delete(key);
    this.requested.delete(key);
    this.pictures.end(key, false);
    for (const waiter of waiters ?? []) waiter.resolve(path);
  }

  private listenTo(key: number, listener: (progress: TdFileProgress) => void): Disposable {
    const progress = this.progresses.get(key) ?? new Broadcast<TdFileProgress>();
    this.progresses.set(key, progress);
    const subscription = progress.listen(listener);
    return {
      dispose: () => {
        subscription.dispose();
        if (!progress.hasListeners && this.progresses.get(key) === progress) this.progresses.delete(key);
      },
    };
  }
}

const isAllHere = ({ size, local }: file): boolean =>
  local.is_downloading_active && !local.is_downloading_completed && size > 0 && local.downloaded_size >= size;

function progressOf({ expected_size, size, local }: file): TdFileProgress {
  const total = expected_size || size;
  const { downloaded_prefix_size: prefix, download_offset: offset, is_downloading_active: isActive } = local;
  return local.is_downloading_completed
    ? new TdFileProgress(total, total, total, isActive, true)
    : new TdFileProgress(
        Math.max(local.downloaded_size, prefix),
        offset > 0 ? 0 : prefix,
        total,
        isActive,
        false,
      );
}
