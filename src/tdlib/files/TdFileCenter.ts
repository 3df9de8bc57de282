import { Broadcast, type BroadcastView } from "../../base/Broadcast.ts";
import { Deferred } from "../../base/Deferred.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { TdClient } from "../TdClient.ts";
import { TdError } from "../TdError.ts";
import { TdJson } from "../TdJson.ts";
import type { TdFunctionName, TdObject, TdRequest } from "../TdObject.ts";
import { TdFileProgress } from "./TdFileProgress.ts";

type Path = string | undefined;

const waitLimitMs = 180_000;

/**
 * The one place through which views get TDLib's files. File ids mean something only within one
 * account, so everything is kept by account slot and file id.
 */
export class TdFileCenter {
  private static instance: TdFileCenter | null = null;

  static get shared(): TdFileCenter {
    if (TdFileCenter.instance?.client !== TdClient.shared) {
      TdFileCenter.instance = new TdFileCenter(TdClient.shared);
    }
    return TdFileCenter.instance;
  }

  private readonly paths = new Map<string, string>();
  private readonly waiters = new Map<string, Set<Deferred<Path>>>();
  private readonly progresses = new Map<string, Broadcast<TdFileProgress>>();
  private readonly active = new Set<string>();
  /** Files whose end we will hear of: TDLib was asked, and its account has been active since. */
  private readonly requested = new Set<string>();
  private started = false;

  constructor(private readonly client: TdClient) {}

  /**
   * The file's local path, downloaded first if need be; undefined when the download stopped, was
   * cancelled or took too long. Callers that ask for the same file share one download.
   */
  path(fileId: number): Promise<Path> {
    this.startIfNeeded();
    const slot = this.client.activeSlot;
    const key = keyOf(slot, fileId);
    const known = this.paths.get(key);
    if (known !== undefined) return Promise.resolve(known);
    if (fileId === 0) return Promise.resolve(undefined);
    const result = this.wait(key);
    if (!this.requested.has(key)) {
      this.requested.add(key);
      void this.download(fileId, slot);
    }
    return result;
  }

  /** The path when it is known already; never asks TDLib. */
  cachedPath(fileId: number): Path {
    return this.paths.get(keyOf(this.client.activeSlot, fileId));
  }

  /** Snapshots of the file's download: the present state soon after the call, then every change. */
  progress(fileId: number): BroadcastView<TdFileProgress> {
    this.startIfNeeded();
    const slot = this.client.activeSlot;
    const key = keyOf(slot, fileId);
    // Later, so that the caller listens by the time the answer arrives.
    queueMicrotask(() => {
      this.ask({ "@type": "getFile", file_id: fileId }, slot).catch(() => {});
    });
    return { listen: (listener) => this.listenTo(key, listener) };
  }

  cancelDownload(fileId: number): void {
    this.startIfNeeded();
    if (fileId === 0) return;
    this.client.send({ "@type": "cancelDownloadFile", file_id: fileId, only_if_pending: false });
    const key = keyOf(this.client.activeSlot, fileId);
    this.active.delete(key);
    this.release(key, undefined);
    this.progresses.get(key)?.add(TdFileProgress.inactive);
  }

  private startIfNeeded(): void {
    if (this.started) return;
    this.started = true;
    this.client.subscribe().listen((update) => {
      if (update["@type"] !== "updateFile") return;
      const file = TdJson.obj(update, "file");
      if (file) this.ingest(file, this.client.activeSlot);
    });
    let slot = this.client.activeSlot;
    this.client.changes.listen(() => {
      if (slot === this.client.activeSlot) return;
      slot = this.client.activeSlot;
      this.requested.clear();
    });
  }

  private async download(fileId: number, slot: number): Promise<void> {
    try {
      await this.ask(
        { "@type": "downloadFile", file_id: fileId, priority: 16, offset: 0, limit: 0, synchronous: false },
        slot,
      );
    } catch (error) {
      // TDLib may refuse and still finish the file for somebody else; without TDLib nothing comes any more.
      if (!(error instanceof TdError)) this.release(keyOf(slot, fileId), undefined);
    }
  }

  /** The reply belongs to the account that was asked, whichever is active when it arrives. */
  private async ask<K extends TdFunctionName>(request: TdRequest<K>, slot: number): Promise<void> {
    this.ingest(await this.client.queryTo(request, this.client.clientId(slot) ?? 0), slot);
  }

  private ingest(file: TdObject, slot: number): void {
    const id = TdJson.integer(file, "id");
    const local = TdJson.obj(file, "local");
    if (id === undefined || !local) return;
    const key = keyOf(slot, id);
    const path = TdJson.str(local, "path");
    const isCompleted = TdJson.boolean(local, "is_downloading_completed") ?? false;
    const isActive = TdJson.boolean(local, "is_downloading_active") ?? false;
    this.progresses.get(key)?.add(progressOf(file, local, isActive, isCompleted));
    if (isCompleted) {
      this.active.delete(key);
      if (!path) return;
      this.progresses.delete(key);
      this.paths.set(key, path);
      this.release(key, path);
      return;
    }
    // TDLib deleted the file, as it does when its cache is cleared.
    this.paths.delete(key);
    if (isActive) this.active.add(key);
    else if (this.active.delete(key)) this.release(key, undefined);
  }

  private wait(key: string): Promise<Path> {
    const waiter = new Deferred<Path>();
    const waiters = this.waiters.get(key) ?? new Set();
    this.waiters.set(key, waiters.add(waiter));
    const timer = setTimeout(() => {
      waiters.delete(waiter);
      if (waiters.size === 0 && this.waiters.get(key) === waiters) this.release(key, undefined);
      waiter.resolve(undefined);
    }, waitLimitMs);
    return waiter.promise.finally(() => clearTimeout(timer));
  }

  private release(key: string, path: Path): void {
    const waiters = this.waiters.get(key);
    this.waiters.delete(key);
    this.requested.delete(key);
    for (const waiter of waiters ?? []) waiter.resolve(path);
  }

  private listenTo(key: string, listener: (progress: TdFileProgress) => void): Disposable {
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

function keyOf(slot: number, fileId: number): string {
  return `${slot}:${fileId}`;
}

function progressOf(
  file: TdObject,
  local: TdObject,
  isActive: boolean,
  isCompleted: boolean,
): TdFileProgress {
  const total = TdJson.integer(file, "expected_size") || TdJson.integer(file, "size") || 0;
  const prefix = TdJson.integer(local, "downloaded_prefix_size") ?? 0;
  const downloaded = Math.max(TdJson.integer(local, "downloaded_size") ?? 0, prefix);
  return isCompleted
    ? new TdFileProgress(total, total, total, isActive, true)
    : new TdFileProgress(downloaded, prefix, total, isActive, false);
}
