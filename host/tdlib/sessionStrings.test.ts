import { randomBytes } from "node:crypto";
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { exportSessionString, importSessionString } from "./sessionStrings.ts";

const apiId = 94_000;
const userId = 5_000_000_001;
// Has characters that differ between the two Base64 alphabets.
const authKey = Buffer.alloc(256, 0xfb);

function record(change: (bytes: Buffer) => void = () => {}): string {
  const bytes = Buffer.alloc(271);
  bytes.writeUInt8(4, 0);
  bytes.writeUInt32BE(apiId, 1);
  authKey.copy(bytes, 6);
  bytes.writeBigUInt64BE(BigInt(userId), 262);
  change(bytes);
  return bytes.toString("base64url");
}

let directory: string;
let file: string;
beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), "zelk-session-"));
  file = join(directory, "td.binlog");
});
afterEach(() => rmSync(directory, { recursive: true }));

it("gives back the string that a file was made from", () => {
  const asBot = record((bytes) => bytes.writeUInt8(1, 270));
  importSessionString(asBot, file);
  expect(exportSessionString(file, apiId, userId)).toBe(asBot);
  expect(statSync(file).mode & 0o777).toBe(0o600);
  expect(readdirSync(directory)).toEqual(["td.binlog"]);
});

it.each([
  ["whole", ""],
  ["partial", "="],
])("accepts blanks around the string, the standard alphabet and %s padding", (_, missing) => {
  const standard = Buffer.from(record(), "base64url").toString("base64");
  expect(standard).toMatch(/[+/].*==$/);
  importSessionString(`\n ${standard.slice(0, standard.length - missing.length)} `, file);
  expect(exportSessionString(file, apiId, userId)).toBe(record());
});

it.each([
  ["nothing", "  ", "TDLib session string is empty"],
  ["another alphabet", "héllo", "TDLib session string is not valid base64url"],
  ["blanks inside", `${record().slice(0, 100)} ${record().slice(100)}`, "is not valid base64url"],
  ["a short record", Buffer.alloc(270, 1).toString("base64url"), "decoded size is 270, expected 271"],
  ["a long text", "A".repeat(400_000), "decoded size is 300000, expected 271"],
  ["no data centre", record((bytes) => bytes.writeUInt8(0, 0)), "has invalid DC id"],
  ["no API id and no key", record((bytes) => bytes.fill(0, 1, 262)), "has invalid API id"],
  ["no user", record((bytes) => bytes.fill(0, 262, 270)), "has invalid user id"],
  ["a user id beyond TDLib's", record((bytes) => bytes.fill(255, 262, 270)), "has invalid user id"],
  ["an empty key", record((bytes) => bytes.fill(0, 6, 262)), "has an empty auth key"],
])("refuses %s and writes no file", (_case, text, message) => {
  expect(() => importSessionString(text, file)).toThrow(message);
  expect(readdirSync(directory)).toEqual([]);
});

it("never replaces a database", () => {
  writeFileSync(file, "another account");
  expect(() => importSessionString(record(), file)).toThrow("There already is");
  expect(readFileSync(file, "utf8")).toBe("another account");
  expect(readdirSync(directory)).toEqual(["td.binlog"]);
});

it("refuses to give out a session under another user's id, and a file that isn't there", () => {
  importSessionString(record(), file);
  expect(() => exportSessionString(file, apiId, userId + 1)).toThrow("no session of this user");
  expect(() => exportSessionString(`${file}2`, apiId, userId)).toThrow("can't be read");
});

it("reports a file that is cut short or damaged anywhere, without its secrets", () => {
  importSessionString(record(), file);
  const whole = readFileSync(file);
  const attempt = (bytes: Buffer): string => {
    writeFileSync(file, bytes);
    try {
      return exportSessionString(file, apiId, userId);
    } catch (error) {
      expect(String(error)).toMatch(/^Error: The TDLib database file /);
      return "refused";
    }
  };
  for (let at = 0; at < whole.length; at += 7) {
    expect(attempt(whole.subarray(0, at))).toBe("refused");
    const damaged = Buffer.from(whole);
    damaged[at] = damaged[at]! ^ 0x10;
    expect(attempt(damaged)).toBe("refused");
    expect(attempt(randomBytes(at))).toBe("refused");
  }
  expect(attempt(Buffer.concat([whole, whole.subarray(0, 50)]))).toBe(record());
});
