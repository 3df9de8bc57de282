/** Milliseconds of work that this process has done: what else the machine does has no part in it. */
export function processorTime(): number {
  const { user, system } = process.cpuUsage();
  return (user + system) / 1000;
}
