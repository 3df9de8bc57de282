import { reportError } from "./reportError.ts";

const channel = new MessageChannel();
let waiting: (() => void)[] = [];

channel.port1.onmessage = () => {
  const callbacks = waiting;
  waiting = [];
  for (const callback of callbacks)
    try {
      callback();
    } catch (error) {
      // TDLib's updates may wait for the next one.
      reportError(error);
    }
};
// In Node, an open port would keep a test's process alive.
(channel.port1 as { unref?: () => void }).unref?.();

/** Runs the callback in the next task, without the delay that timers get: the browser may draw in between. */
export function nextTask(callback: () => void): void {
  if (waiting.length === 0) channel.port2.postMessage(null);
  waiting.push(callback);
}
