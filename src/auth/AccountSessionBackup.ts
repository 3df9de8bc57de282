import { isTdObject, TdJson } from "../tdlib/TdJson.ts";

/** A saved session of one account. The session string is a secret: never log or show it unasked. */
export interface AccountSessionBackup {
  /** The user id in decimal; it names the file. */
  readonly accountId: string;
  readonly name: string;
  readonly phone: string | null;
  readonly userId: number | null;
  readonly createdAt: Date;
  readonly sessionString: string;
}

const format = "zelk.tdlib.session_string.v1";
const readableFormats: readonly unknown[] = [format, "tovrel.tdlib.session_string.v1"];

export function backupDisplayName(backup: AccountSessionBackup): string {
  return backup.name.trim() === "" ? backup.accountId : backup.name;
}

export function backupSizeBytes(backup: AccountSessionBackup): number {
  return new TextEncoder().encode(backup.sessionString).length;
}

export function backupFileName(accountId: string): string {
  return `${accountId.replace(/[^A-Za-z0-9_-]/g, "_")}.json`;
}

export function encodeBackup(backup: AccountSessionBackup, slot: number): string {
  return JSON.stringify({
    format,
    id: backup.accountId,
    accountId: backup.accountId,
    slot,
    userId: backup.userId,
    name: backup.name,
    phone: backup.phone,
    createdAt: backup.createdAt.toISOString(),
    sessionString: backup.sessionString,
  });
}

/** Null for anything that is no backup file of this program. */
export function decodeBackup(text: string): AccountSessionBackup | null {
  let file: unknown;
  try {
    file = JSON.parse(text);
  } catch {
    return null;
  }
  if (!isTdObject(file) || !readableFormats.includes(file.format)) return null;
  const { sessionString } = file;
  if (typeof sessionString !== "string" || sessionString.trim() === "") return null;
  const id = file.accountId ?? file.id;
  if (typeof id !== "number" && (typeof id !== "string" || id === "")) return null;
  const accountId = String(id);
  const createdAt = new Date(typeof file.createdAt === "string" ? file.createdAt : 0);
  return {
    accountId,
    name: typeof file.name === "string" ? file.name : accountId,
    phone: typeof file.phone === "string" ? file.phone : null,
    userId: TdJson.integer(file, "userId") ?? null,
    createdAt: Number.isNaN(createdAt.getTime()) ? new Date(0) : createdAt,
    sessionString,
  };
}
