import { rmSync } from "node:fs";
import { connect, createServer, type Socket } from "node:net";
import { tmpdir, userInfo } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import type { CallLine, CallNews } from "./core/CallLine.ts";

const path = join(tmpdir(), `zelk-demo-calls-${userInfo().username}.sock`);

/** Joins all demos of one user of the machine: the first one to come passes on what the others say. */
export class SocketCallLine implements CallLine {
  private readonly others = new Set<Socket>();
  private readonly server = createServer((socket) => this.join(socket));
  private listener: (news: CallNews) => void = () => {};
  private hasEnded = false;

  constructor() {
    this.server.on("error", () => this.hasEnded || this.call());
    this.call();
  }

  send(news: CallNews): void {
    this.pass(JSON.stringify(news));
  }

  listen(listener: (news: CallNews) => void): void {
    this.listener = listener;
  }

  close(): void {
    this.hasEnded = true;
    this.server.close();
    for (const socket of this.others) socket.destroy();
  }

  /** Without anybody there, others will find this one. */
  private call(): void {
    const socket = connect(path, () => this.join(socket));
    socket.unref();
    socket.on("error", () => {
      if (this.hasEnded || this.others.has(socket)) return;
      rmSync(path, { force: true });
      this.server.listen(path).unref();
    });
    socket.on("close", (hadError) => {
      if (!hadError && !this.hasEnded) this.call();
    });
  }

  private join(socket: Socket): void {
    this.others.add(socket);
    socket.on("error", () => {});
    socket.on("close", () => this.others.delete(socket));
    createInterface({ input: socket }).on("line", (line) => {
      this.pass(line, socket);
      this.listener(JSON.parse(line));
    });
  }

  private pass(line: string, from?: Socket): void {
    for (const socket of this.others) if (socket !== from) socket.write(`${line}\n`);
  }
}
