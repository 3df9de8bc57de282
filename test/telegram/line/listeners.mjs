// Stands behind every name and address in a network without a way out, and notes who is asked there: a line for each in the
// file that is its argument, such as "example.org:443". Nobody ever gets an answer. Ends with its parent.

import { execFileSync } from "node:child_process";
import { createSocket } from "node:dgram";
import { appendFileSync } from "node:fs";
import { createServer } from "node:net";

const [file] = process.argv.slice(2);
/** Of web servers and of Telegram's. */
const ports = [80, 443, 5222];

execFileSync("ip", ["route", "add", "local", "default", "dev", "lo"]);

/** Each name has an address of its own. */
const names = [];
const addressOf = (name) => {
  const at = names.indexOf(name);
  const number = at < 0 ? names.push(name) - 1 : at;
  return [11, 0, number >> 8, number & 255];
};

const nameServer = createSocket("udp4", (question, { port, address }) => {
  const labels = [];
  let at = 12;
  for (; question[at]; at += question[at] + 1)
    labels.push(question.toString("latin1", at + 1, at + 1 + question[at]));
  const isForAddress = question.readUInt16BE(at + 1) === 1;
  const head = Buffer.from(question.subarray(0, at + 5));
  head.writeUInt16BE(0x8180, 2);
  head.writeUInt16BE(isForAddress ? 1 : 0, 6);
  head.writeUInt32BE(0, 8);
  const answer = isForAddress
    ? [0xc0, 12, 0, 1, 0, 1, 0, 0, 0, 60, 0, 4, ...addressOf(labels.join("."))]
    : [];
  nameServer.send(Buffer.concat([head, Buffer.from(answer)]), port, address);
});
nameServer.bind(53);

for (const port of ports)
  createServer((socket) => {
    const { localAddress } = socket;
    const name = names.find((one) => addressOf(one).join(".") === localAddress);
    appendFileSync(file, `${name ?? localAddress}:${port}\n`);
    socket.on("error", () => {}).resume();
  }).listen(port, "0.0.0.0");

const parent = process.ppid;
setInterval(() => process.ppid !== parent && process.exit(), 200);
