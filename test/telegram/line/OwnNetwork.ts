import { spawnSync } from "node:child_process";
import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { type AddressInfo, connect, createServer, type Server, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { TelegramLine } from "./TelegramLine.ts";

/**
 * Why no network can be made here, or null. The real library must not run in the machine's own then: it would show
 * Telegram the tests' invented keys.
 */
export function findNetworkProblem(): string | null {
  const attempt = spawnSync("unshare", ["-rn", "ip", "link", "set", "lo", "up"], { encoding: "utf8" });
  if (attempt.status === 0) return null;
  return `no network namespace can be made: ${attempt.error?.message ?? attempt.stderr.trim()}`;
}

/** A network without a way out, in which a process finds nothing but the small Telegram and, if it has one, a small web. */
export class OwnNetwork {
  /** There Telegram's proxy listens on this port. */
  static readonly proxyPort = 1080;
  /** There the services of the web do. */
  static readonly webPort = 8080;
  private readonly folder = mkdtempSync(join(tmpdir(), "zelk-network-"));
  private readonly sockets = new Set<Socket>();
  /** Stands outside for what listens inside, on the same port. */
  private readonly entrance: Server = createServer((near) => {
    const far = connect(this.programSocket);
    for (const socket of [near, far]) {
      this.sockets.add(socket);
      socket.on("close", () => this.sockets.delete(socket));
    }
    near.pipe(far).pipe(near);
    near.on("error", () => far.destroy());
    far.on("error", () => near.destroy());
  });

  private constructor(private readonly hasListeners: boolean) {}

  /** With listeners, every other name and address leads to one who only notes it. */
  static async open(telegram: TelegramLine, hasListeners = false): Promise<OwnNetwork> {
    const network = new OwnNetwork(hasListeners);
    await telegram.listen(network.telegramSocket);
    await new Promise<void>((resolve) => network.entrance.listen(0, "127.0.0.1", resolve));
    return network;
  }

  /** A process inside may listen on this port, and is found there from outside. */
  get port(): number {
    return (this.entrance.address() as AddressInfo).port;
  }

  /** The command that runs another one inside. */
  wrap(command: readonly string[]): string[] {
    rmSync(this.programSocket, { force: true });
    const relay = join(import.meta.dirname, "relay.mjs");
    const ways = [
      `${OwnNetwork.proxyPort}=${this.telegramSocket}`,
      `${OwnNetwork.webPort}=${this.webSocket}`,
      `${this.programSocket}=${this.port}`,
    ];
    const aside = `env -u NODE_CHANNEL_FD "${process.execPath}"`;
    const listeners = join(import.meta.dirname, "listeners.mjs");
    const listening = this.hasListeners ? `${aside} "${listeners}" "${this.heardFile}" &` : "";
    const script = `ip link set lo up; ${listening} ${aside} "${relay}" ${ways.join(" ")} & exec "$@"`;
    return ["unshare", "-rn", "sh", "-c", script, "sh", ...command];
  }

  close(): void {
    this.entrance.close();
    for (const socket of this.sockets) socket.destroy();
    rmSync(this.folder, { recursive: true, force: true });
  }

  /** Whom somebody inside has asked past Telegram's proxy and the small web, such as "example.org:443". */
  get heard(): readonly string[] {
    return existsSync(this.heardFile) ? readFileSync(this.heardFile, "utf8").trim().split("\n") : [];
  }

  /** Whoever listens there stands for the web. */
  get webSocket(): string {
    return join(this.folder, "web");
  }

  private get heardFile(): string {
    return join(this.folder, "heard");
  }

  private get telegramSocket(): string {
    return join(this.folder, "telegram");
  }

  private get programSocket(): string {
    return join(this.folder, "program");
  }
}
