import { networkInterfaces, uptime } from "node:os";

const lookMs = 3000;
/** The two ways to count aren't that exact. */
const shortestSleepMs = 1000;

/** Where the machine can be reached from outside. */
function outerAddresses(): string {
  const all = Object.values(networkInterfaces()).flatMap((addresses) => addresses ?? []);
  return all
    .filter(({ internal, address }) => !internal && !/^(fe80:|169\.254\.)/i.test(address))
    .map(({ address }) => address)
    .join(" ");
}

/**
 * Tells when the machine came into another network or woke up, and for how many milliseconds it slept: connections from
 * before may be dead by then, and timers stood still.
 */
export function watchNetwork(
  onChange: (slept: number) => void,
  machine = { outerAddresses, uptime },
): () => void {
  const look = () => ({
    addresses: machine.outerAddresses(),
    // The second one stands still while the machine sleeps.
    asleep: machine.uptime() * 1000 - performance.now(),
  });
  let last = look();
  const timer = setInterval(() => {
    const now = look();
    const slept = now.asleep - last.asleep;
    const hasSlept = slept >= shortestSleepMs;
    const isOther = now.addresses !== last.addresses;
    last = now;
    if (isOther || hasSlept) onChange(hasSlept ? slept : 0);
  }, lookMs);
  return () => clearInterval(timer);
}
