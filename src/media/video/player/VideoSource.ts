import type { Disposable } from "../../../base/Disposable.ts";
import type { Account } from "../../../models/Account.ts";
import { fileAddress } from "../../../platform/fileAddress.ts";
import type { Platform } from "../../../platform/Platform.ts";
import { fileFormat, headLength } from "../../files/fileFormat.ts";

export interface Source extends Disposable {
  readonly address: string;
  /** Whether the file's bytes came as far as they were asked for. */
  readonly isReachable: () => boolean;
}

export type VideoFailure = "videoPlayerLoadFailed" | "videoPlayerCannotPlay" | "videoPlayerNeedsFfmpeg";

/** The beginning of a file was there a moment ago. */
const headMs = 10_000;

const nothingToRelease = () => {};

/** Where a player finds the bytes of one file of an account. */
export class VideoSource {
  constructor(
    private readonly fileId: number,
    private readonly account: Pick<Account, "files" | "td">,
    private readonly platform: Pick<Platform, "streams">,
  ) {}

  /** The file as it lies on the disk, if all of it is there. */
  async local(): Promise<Source | null> {
    const file = await this.account.td.ask({ "@type": "getFile", file_id: this.fileId });
    if (!file?.local.is_downloading_completed || !file.local.path) return null;
    const address = fileAddress(file.local.path);
    const onDisk = await fetch(address, { method: "HEAD" }).catch(() => null);
    const length = Number(onDisk?.ok && onDisk.headers.get("content-length"));
    if (length < Math.max(1, file.expected_size || file.size)) return null;
    return { address, isReachable: () => true, dispose: nothingToRelease };
  }

  /** The file while it is being downloaded; null when nobody knows how large it is. */
  async streamed(): Promise<Source | null> {
    const { file, dispose: leave } = this.account.files.stream(this.fileId);
    const size = await file.size();
    if (size < 1) {
      leave();
      return null;
    }
    let isReachable = true;
    const read: typeof file.read = async (start, end, signal) => {
      const part = await file.read(start, end, signal);
      if (!signal.aborted) isReachable = part !== null;
      return part;
    };
    const served = this.platform.streams.open({ read }, size);
    return {
      address: served.address,
      isReachable: () => isReachable,
      dispose: () => {
        served.dispose();
        leave();
      },
    };
  }

  /** The film in a format that the browser plays, made while it is watched; or why there is none. */
  async converted(onlyWithSound = false): Promise<Source | VideoFailure> {
    const stream = await this.streamed();
    if (!stream) return "videoPlayerLoadFailed";
    const drawn = onlyWithSound ? undefined : await this.drawn(stream.address).catch(() => undefined);
    if (drawn) {
      stream.dispose();
      return drawn;
    }
    const film = await this.platform.streams
      .convert(stream, onlyWithSound)
      .catch(() => "unreadable" as const);
    if (typeof film === "string") {
      stream.dispose();
      if (film === "noConverter") return "videoPlayerNeedsFfmpeg";
      return stream.isReachable() ? "videoPlayerCannotPlay" : "videoPlayerLoadFailed";
    }
    return {
      address: film.address,
      isReachable: stream.isReachable,
      dispose: () => {
        film.dispose();
        stream.dispose();
      },
    };
  }

  /** Telegram makes films of moving pictures, but neither in secret chats nor of large ones. */
  private async drawn(stream: string): Promise<Source | undefined> {
    const headers = { range: `bytes=0-${headLength - 1}` };
    const head = await fetch(stream, { headers, signal: AbortSignal.timeout(headMs) });
    const { kind, ending } = (await fileFormat(await head.blob())) ?? {};
    const path = kind === "animation" ? await this.account.files.path(this.fileId) : undefined;
    if (path === undefined) return undefined;
    const { makeFilm } = await import("../makeFilm.ts");
    const film = await makeFilm(fileAddress(path), `image/${ending}`);
    if (!film) return undefined;
    const address = URL.createObjectURL(film);
    return { address, isReachable: () => true, dispose: () => URL.revokeObjectURL(address) };
  }
}
