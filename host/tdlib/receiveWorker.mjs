// Blocks in the library for as long as the process lives, and hands on what has gathered meanwhile.
// Plain JavaScript, so that a thread can start from it in tests too, without a build.
import { parentPort, workerData } from "node:worker_threads";
import koffi from "koffi";

/** How long the call waits for an object before it looks up, in seconds. */
const wait = 1.0;
/** Longer texts would keep the page waiting for the first object in them. */
const maxBatchLength = 256 * 1024;

const receive = koffi.load(workerData.libraryFile).func("str td_receive(double)");

for (;;) {
  let batch = receive(wait);
  if (batch === null) continue;
  while (batch.length < maxBatchLength) {
    const text = receive(0);
    if (text === null) break;
    batch += `\n${text}`;
  }
  parentPort.postMessage(batch);
}
