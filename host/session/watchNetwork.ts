import { networkInterfaces } from "node:os";

const lookMs = 3000;
/** Clocks that are only put right move by less. */
const sleepMs = 20_000;

/** Where the machine can be reached from outside. */
function outerAddresses(): string {
  const all = Object.values(networkInterfaces()).flatMap((addresses) => addresses ?? []);
  return all
    .filter(({ internal, address }) => !internal && !/^(fe80:|169\.254\.)/i.test(address))
    .map(({ address }) => address)
    .join(" ");
}

/** Tells when the machine came into another network or woke up: connections from before may be dead by then. */
export function watchNetwork(onChange: () => void, readAddresses = outerAddresses): () => void {
  const look = () => ({
    addresses: readAddresses(),
    // The second one stands still while the machine sleeps.
    asleep: Date.now() - performance.now(),
  });
  let last = look();
  const timer = setInterval(() => {
    const now = look();
    const isOther = now.addresses !== last.addresses || Math.abs(now.asleep - last.asleep) > sleepMs;
    last = now;
    if (isOther) onChange();
  }, lookMs);
  return () => clearInterval(timer);
}
