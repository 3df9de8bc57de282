import { readFileSync, writeFileSync } from "node:fs";
import { setTimeout as delay } from "node:timers/promises";
import type { DataDirectory } from "./DataDirectory.ts";
import { PlainError } from "./PlainError.ts";

const limitMs = 10_000;
const pauseMs = 150;

interface HostRecord {
  readonly port: number;
  readonly key: string;
}

/** What a host leaves in its data directory for later starts. Nobody else can read it. */
export function writeHostRecord(data: DataDirectory, record: HostRecord): void {
  writeFileSync(data.hostFile, JSON.stringify(record), { mode: 0o600 });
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
 * A fresh address of the host that has the data directory, for a window's command line or to be printed. The
 * host may be starting or ending just now.
 */
export async function askRunningHost(data: DataDirectory, purpose: "window" | "print"): Promise<string> {
  const path = purpose === "window" ? "address?window" : "address";
  // One that was suspended takes connections and never answers.
  const signal = AbortSignal.timeout(limitMs);
  while (!signal.aborted) {
    const record = readHostRecord(data);
    const response = await fetch(`http://127.0.0.1:${record?.port}/${path}`, {
      headers: { authorization: `Bearer ${record?.key}` },
      signal,
    }).catch(() => null);
    if (response?.ok) return response.text();
    await delay(pauseMs);
  }
  throw new PlainError(`The program already runs with ${data.root}, but doesn't answer. End it first.`);
}
