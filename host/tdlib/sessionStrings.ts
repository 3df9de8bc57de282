import { createHash, randomBytes } from "node:crypto";
import { closeSync, fsyncSync, linkSync, openSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import {
  authKeySize,
  decodeSessionString,
  encodeSessionString,
  isUserId,
} from "../../protocol/sessionString.ts";
import { Binlog } from "./binlog/Binlog.ts";
import { decodeTlString, encodeTlString } from "./binlog/tlString.ts";

/**
 * The session of a database file as a session string. The file may belong to a running client. The
 * result is as good as a password: never log it.
 */
export function exportSessionString(binlogPath: string, apiId: number, userId: number): string {
  if (!Number.isInteger(apiId) || apiId <= 0 || apiId >= 2 ** 32) throw new Error("The API id is invalid");
  if (!isUserId(userId)) throw new Error("The user id is invalid");
  const binlog = Binlog.parse(readDatabase(binlogPath));
  if (binlog.get("auth")?.toString() !== "ok" || Number(binlog.get("my_id")) !== userId) {
    throw new Error("The TDLib database file holds no session of this user");
  }
  const dcId = Number(binlog.get("main_dc_id") ?? 1);
  if (!Number.isInteger(dcId) || dcId < 1 || dcId > 255) {
    throw new Error("The TDLib database file names an invalid data centre");
  }
  const authKey = readAuthKey(binlog.get(`auth${dcId}`));
  const isBot = binlog.get("auth_is_bot")?.toString() === "true";
  return encodeSessionString({ dcId, apiId, userId, authKey, isBot });
}

/** Writes a database file with the session, for a client that hasn't begun. Never replaces a file. */
export function importSessionString(sessionString: string, binlogPath: string): void {
  const session = decodeSessionString(sessionString);
  const binlog = new Binlog();
  binlog.set("main_dc_id", String(session.dcId));
  binlog.set("my_id", String(session.userId));
  if (session.isBot) binlog.set("auth_is_bot", "true");
  binlog.set(`auth${session.dcId}`, encodeAuthKey(session.authKey));
  binlog.set("auth", "ok");
  createWhole(binlogPath, binlog.encode());
}

const keyIdSize = 8;
const keyFlagsSize = 4;
const keyWasUsed = 1;

function encodeAuthKey(key: Uint8Array): Buffer {
  const keyId = createHash("sha1")
    .update(key)
    .digest()
    .subarray(12, 12 + keyIdSize);
  const flags = Buffer.alloc(keyFlagsSize);
  flags.writeInt32LE(keyWasUsed);
  return Buffer.concat([keyId, flags, encodeTlString(key)]);
}

function readAuthKey(stored: Buffer | undefined): Buffer {
  const key = stored && decodeTlString(stored, keyIdSize + keyFlagsSize).value;
  if (key?.length !== authKeySize) throw new Error("The TDLib database file holds no usable login key");
  return key;
}

function readDatabase(path: string): Buffer {
  try {
    return readFileSync(path);
  } catch (error) {
    throw new Error("The TDLib database file can't be read", { cause: error });
  }
}

/** Creates a file that only its owner can read, with its whole content or not at all. */
function createWhole(path: string, content: Buffer): void {
  const draft = `${path}.${randomBytes(6).toString("hex")}`;
  try {
    const file = openSync(draft, "wx", 0o600);
    try {
      writeFileSync(file, content);
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    linkSync(draft, path);
  } catch (error) {
    const exists = (error as NodeJS.ErrnoException).code === "EEXIST";
    throw new Error(
      exists
        ? "There already is a TDLib database file at this place"
        : "The TDLib database file can't be written",
      { cause: error },
    );
  } finally {
    rmSync(draft, { force: true });
  }
}
