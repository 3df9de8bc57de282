import { readFile } from "node:fs/promises";

/** How the system's network devices with a SIM card are called. */
const modem = /^ww/;

/** Whether the machine's way out leads through a mobile network. `routes` is the kernel's table of them. */
export async function isOnMobileData(routes = "/proc/net/route"): Promise<boolean> {
  const table = await readFile(routes, "utf8").catch(() => "");
  const [best] = table
    .split("\n")
    .map((line) => line.split("\t"))
    // The ways to everywhere; the cheapest one is taken.
    .filter(([, destination, , , , , , mask]) => destination === "00000000" && mask === "00000000")
    .sort((a, b) => Number(a[6]) - Number(b[6]));
  return modem.test(best?.[0] ?? "");
}
