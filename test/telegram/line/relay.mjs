// Joins two networks over sockets in the file system, which both can reach: a process in a network without a way out
// finds at ports of its own what stands outside, and its own port is found from there. Each argument is one way, "FROM=TO",
// with a port or a socket's path on each side. Ends with that process.

import { connect, createServer } from "node:net";

const place = (name) => (name.startsWith("/") ? { path: name } : { host: "127.0.0.1", port: Number(name) });

for (const way of process.argv.slice(2)) {
  const [from, to] = way.split("=").map(place);
  createServer((near) => {
    const far = connect(to);
    near.pipe(far).pipe(near);
    near.on("error", () => far.destroy());
    far.on("error", () => near.destroy());
  }).listen(from);
}

const parent = process.ppid;
setInterval(() => process.ppid !== parent && process.exit(), 200);
