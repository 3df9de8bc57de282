import { mkdirSync, readdirSync, rmSync } from "node:fs";
import { connect, createServer, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import type { CallLine, CallNews } from "./core/CallLine.ts";

const sharedFolder = join(tmpdir(), `zelk-demo-calls-${process.getuid?.() ?? ""}`);

/**
 * Joins all demos of one user of the machine. Each listens at a socket in the same folder and writes to the sockets of all
 * others, so none depends on another one that may end.
 */
export class SocketCallLine implements CallLine {
  private readonly name = `${process.pid}-${crypto.randomUUID().slice(0, 8)}`;
  private readonly others = new Map<string, Socket>();
  private readonly server = createServer((socket) => this.hear(socket));
  private listener: (news: CallNews) => void = () => {};

  constructor(private readonly folder = sharedFolder) {
    // Where it can't listen, nobody calls.
    this.server.on("error", (error) => console.error("Other demos can't call this one:", error));
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    // Most end without removing theirs.
    for (const name of readdirSync(folder))
      if (!isRunning(Number.parseInt(name, 10))) rmSync(join(folder, name), { force: true });
    this.server.listen(join(folder, this.name)).unref();
  }

  send(news: CallNews): void {
    for (const name of readdirSync(this.folder))
      if (name !== this.name) this.lineTo(name).write(`${JSON.stringify(news)}\n`);
  }

  listen(listener: (news: CallNews) => void): void {
    this.listener = listener;
  }

  close(): void {
    this.server.close();
    for (const socket of this.others.values()) socket.destroy();
  }

  private lineTo(name: string): Socket {
    const known = this.others.get(name);
    if (known) return known;
    const socket = connect(join(this.folder, name)).unref();
    this.others.set(name, socket);
    // Its demo has ended.
    socket.on("error", () => {});
    socket.on("close", () => this.others.delete(name));
    return socket;
  }

  private hear(socket: Socket): void {
    socket.unref();
    // It passes on the errors of its socket.
    const lines = createInterface({ input: socket }).on("error", () => {});
    lines.on("line", (line) => {
      const news = readNews(line);
      if (news) this.listener(news);
    });
  }
}

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}

/** Null for what is left of a line when its demo ended in the middle. */
function readNews(line: string): CallNews | null {
  try {
    return JSON.parse(line);
  } catch {
    return null;
  }
}
