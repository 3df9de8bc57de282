const channel = new MessageChannel();
let waiting: (() => void)[] = [];

channel.port1.onmessage = () => {
  const callbacks = waiting;
  waiting = [];
  for (const callback of callbacks) callback();
};
// In Node, an open port would keep a test's process alive.
(channel.port1 as { unref?: () => void }).unref?.();

/** Runs the callback in the next task, without the delay that timers get: the browser may draw in between. */
export function nextTask(callback: () => void): void {
  if (waiting.length === 0) channel.port2.postMessage(null);
  waiting.push(callback);
}
