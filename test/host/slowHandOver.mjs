// Loaded into the host and the library process before the program: makes them as slow as on a busy machine around
// the moment when the page's socket goes from one to the other, by the milliseconds in HOST_REST and LIBRARY_REST.

import childProcess from "node:child_process";
import { syncBuiltinESMExports } from "node:module";

function rest(ms) {
  if (ms) Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, Number(ms));
}

const { fork } = childProcess;
childProcess.fork = (...args) => {
  const child = fork(...args);
  const send = child.send;
  child.send = (message, handle, ...others) => {
    const result = send.call(child, message, handle, ...others);
    if (handle) rest(process.env.HOST_REST);
    return result;
  };
  return child;
};
syncBuiltinESMExports();

// In the library process, once it has worked off a message of the host.
if (process.send) process.on("message", () => process.nextTick(rest, process.env.LIBRARY_REST));
