// Joins two networks over sockets in the file system, which both can reach: a process in a network without a way out
// finds the small Telegram at a port of its own, and its own port is found from outside. Ends with that process.

import { connect, createServer } from "node:net";

const [telegramSocket, telegramPort, programSocket, programPort] = process.argv.slice(2);

function join(from, to) {
  createServer((near) => {
    const far = connect(to);
    near.pipe(far).pipe(near);
    near.on("error", () => far.destroy());
    far.on("error", () => near.destroy());
  }).listen(from);
}

join({ host: "127.0.0.1", port: Number(telegramPort) }, { path: telegramSocket });
join({ path: programSocket }, { host: "127.0.0.1", port: Number(programPort) });

const parent = process.ppid;
setInterval(() => process.ppid !== parent && process.exit(), 200);
