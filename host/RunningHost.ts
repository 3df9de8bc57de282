import { readFileSync, writeFileSync } from "node:fs";
import { setTimeout as delay } from "node:timers/promises";
import type { DataDirectory } from "./DataDirectory.ts";
import { FileLock } from "./FileLock.ts";
import { PlainError } from "./PlainError.ts";

const limitMs = 15_000;
const pauseMs = 150;

interface HostRecord {
  readonly port: number;
  /** Where the program belongs: another one may have taken that port just once. */
  readonly usualPort: number;
  /** Absent while no host answers there: then the port may be anybody's. */
  readonly key?: string;
  /** Where the data directory lay. */
  readonly root: string;
}

/** What a host leaves in its data directory for later starts. Nobody else can read it. */
export function writeHostRecord(data: DataDirectory, record: HostRecord): void {
  writeFileSync(data.hostFile, JSON.stringify(record), { mode: 0o600 });
}

/** For a host that begins or ends. The ports stay known for the next one. */
export function withdrawHostKey(data: DataDirectory): void {
  const record = readHostRecord(data);
  try {
    if (record) writeFileSync(data.hostFile, JSON.stringify({ ...record, key: undefined }));
  } catch {
    // On a full disk the file is empty now, which withdraws the key as well.
  }
}

export function readHostRecord(data: DataDirectory): HostRecord | null {
  try {
    const record = JSON.parse(readFileSync(data.hostFile, "utf8"));
    return Number.isInteger(record?.port) ? record : null;
  } catch {
    return null;
  }
}

/**
 * A fresh address of the host that has the data directory, for a window's command line or to be printed. Null when
 * there is none, or it just ended: then the directory is locked for this process.
 */
export async function askRunningHost(
  data: DataDirectory,
  purpose: "window" | "print",
): Promise<string | null> {
  const path = purpose === "window" ? "address?window" : "address";
  // One that was suspended takes connections and never answers.
  const signal = AbortSignal.timeout(limitMs);
  do {
    if (FileLock.tryTake(data.hostLock)) return null;
    const record = readHostRecord(data);
    const response = record?.key
      ? await fetch(`http://127.0.0.1:${record.port}/${path}`, {
          headers: { authorization: `Bearer ${record.key}` },
          signal,
        }).catch(() => null)
      : null;
    if (response?.ok) return response.text();
    await delay(pauseMs);
  } while (!signal.aborted);
  throw new PlainError(`The program already runs with ${data.root}, but doesn't answer. End it first.`);
}
