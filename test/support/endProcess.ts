import type { ChildProcess } from "node:child_process";
import { once } from "node:events";

/** Politely at first. */
const patienceMs = 5000;

/** It may have ended by itself. */
export async function endProcess(child: ChildProcess): Promise<void> {
  if (child.exitCode !== null || child.signalCode !== null) return;
  const ended = once(child, "exit");
  child.kill();
  const timer = setTimeout(() => child.kill("SIGKILL"), patienceMs);
  await ended;
  clearTimeout(timer);
}
