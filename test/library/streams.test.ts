/*
 * Reads a video from several places while the library is still downloading it, and compares each
 * piece with the original. The simulated Telegram holds the content under the file's number, and
 * remoteId() packs the same number into a name that the library accepts.
 */
import { open } from "node:fs/promises";
import { expect, it } from "vitest";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { int32, int64 } from "../telegram/scheme/tlValues.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { withConnectedLibrary } from "./withLibrary.ts";

/** No two places of it look the same. */
const fileContent = Buffer.from(
  Uint32Array.from({ length: 1024 * 1024 }, (_, index) => Math.imul(index, 2_654_435_761)).buffer,
);
const fileId = 123_456_789;

/** Names a video of the second data centre, as the library writes such names. */
function remoteId(): string {
  const plain = Buffer.concat([int32(4), int32(2), int64(fileId), int64(987_654_321n)]);
  const packed: number[] = [];
  // Zeros are counted.
  for (let at = 0; at < plain.length; at++) {
    // A run of zeros becomes one zero and its length, so the bytes 4, 0, 0, 0 turn into 4, 0, 3.
    // Other bytes stay as they are.
    packed.push(plain[at]!);
    if (plain[at] !== 0) continue;
    let count = 1;
    while (plain[at + 1] === 0) {
      count += 1;
      at += 1;
    }
    packed.push(count);
  }
  return Buffer.from([...packed, 54, 4]).toString("base64url");
}

describeLibrary("a file of the real library", () => {
  it("can be read anywhere while it loads, and never where it has holes", () =>
    withConnectedLibrary(async (td, telegram) => {
      telegram.files.set(`file ${fileId}`, fileContent);
      const { files } = openLibraryAccount(td);
      const type = { "@type": "fileTypeVideo" } as const;
      const { id } = await td.query({
        "@type": "getRemoteFile",
        remote_file_id: remoteId(),
        file_type: type,
      });
      const stream = files.stream(id);
      const read = async (start: number) => {
        const part = await stream.file.read(start, start + 400_000, new AbortController().signal);
        const file = await open(part!.path);
        const { buffer, bytesRead } = await file.read(Buffer.alloc(part!.length), 0, part!.length, start);
        await file.close();
        // The part may be shorter than was asked for, but all of it must be on the disk. A hole
        // would read as zeros and differ from the content.
        expect(bytesRead).toBe(part!.length);
        expect(buffer.compare(fileContent, start, start + bytesRead)).toBe(0);
      };
      // Starting near the end leaves a hole in front, which the later reads fill out of order, two
      // of them at once.
      await read(3_000_000);
      await Promise.all([read(0), read(2_000_001)]);
      await read(1_000_000);
      stream.dispose();
    }));
});
