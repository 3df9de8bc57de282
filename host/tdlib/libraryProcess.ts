// Runs TDLib for one page session. The library ends its process on a fatal error, and now and then while
// it closes: then this process dies, not the program.

import { once } from "node:events";
import type { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import { setTimeout as delay } from "node:timers/promises";
import koffi from "koffi";
import { type WebSocket, WebSocketServer } from "ws";
import { LineGatherer } from "../../protocol/LineGatherer.ts";
import type { SessionStrings, TdLibrary } from "../../protocol/TdLibrary.ts";
import { FileLock } from "../FileLock.ts";
import { PathGuard } from "../services/PathGuard.ts";
import { LibrarySession } from "./LibrarySession.ts";
import type {
  FromLibraryProcess,
  LibraryProcessOptions,
  SocketUpgrade,
  ToLibraryProcess,
} from "./processMessages.ts";

/** An earlier process may still be closing its databases. */
const lockLimitMs = 10_000;
const lastWordsLimitMs = 200;
/** What the page asked last still has to leave the library: closing at once would swallow it. */
const lastRequestMs = 100;

const options: LibraryProcessOptions = JSON.parse(process.argv[2] ?? "{}");
const guard = new PathGuard([options.support]);
let session: LibrarySession | null = null;
/** The page's socket, before the page may use it. */
let arrived: Socket | null = null;
let socket: WebSocket | null = null;
let ending = false;
let lastHeard = 0;

process.on("message", (message: ToLibraryProcess, handle: Socket | undefined) => {
  if ("socket" in message) take(handle);
  else if ("attach" in message && arrived) attach(message.attach, arrived);
  // The page may also have been gone before its socket could be handed over.
  else void end();
});
// The host is gone.
process.on("disconnect", () => void end());

try {
  const library = await openLibrary();
  if (!(await FileLock.take(options.lockFile, lockLimitMs)))
    throw new Error("Another process still has the accounts open.");
  session = new LibrarySession(library, library.sessionStrings && guarded(library.sessionStrings));
  tell({ ready: { hasSessionStrings: library.sessionStrings !== undefined } });
} catch (error) {
  console.error(error);
  tell({ failed: (error as Error).message });
}

async function openLibrary(): Promise<TdLibrary> {
  if (!options.simulator) {
    const { NativeTdLibrary } = await import("./NativeTdLibrary.ts");
    return new NativeTdLibrary();
  }
  const { createSimulator } = await import("../../simulator/createSimulator.ts");
  const { DiskFileStore } = await import("../../simulator/DiskFileStore.ts");
  const { SocketCallLine } = await import("../../simulator/SocketCallLine.ts");
  return createSimulator({
    files: new DiskFileStore(),
    // Tests want no calls from a demo that runs beside them.
    calls: options.simulator.isLively ? new SocketCallLine() : undefined,
    onFault: (fault) => console.error(`Simulator: ${fault}`),
    ...options.simulator,
  });
}

function guarded(strings: SessionStrings): SessionStrings {
  return {
    exportSessionString: (path, apiId, userId) =>
      strings.exportSessionString(guard.check(path), apiId, userId),
    importSessionString: (text, path) => strings.importSessionString(text, guard.check(path)),
  };
}

function take(handle: Socket | undefined): void {
  if (!handle) return;
  arrived = handle;
  // From the handshake on, the WebSocket reports its end.
  handle.on("error", () => handle.destroy());
  handle.on("close", () => {
    if (!socket) void end();
  });
}

function attach(upgrade: SocketUpgrade, handle: Socket): void {
  const server = new WebSocketServer({ noServer: true, maxPayload: 512 * 1024 * 1024 });
  const head = Buffer.from(upgrade.head, "base64");
  // The host has checked the request; only the handshake is left.
  server.handleUpgrade(upgrade as unknown as IncomingMessage, handle, head, (accepted) => {
    socket = accepted;
    accepted.on("message", (data) => {
      lastHeard = performance.now();
      try {
        session?.receive(data.toString());
      } catch (error) {
        console.error("The page sent what can't be read:", error);
        accepted.close(1007);
      }
    });
    accepted.on("close", () => void end());
    accepted.on("error", () => accepted.terminate());
    const outgoing = new LineGatherer((lines) => accepted.send(lines), setImmediate);
    session?.attach((lines) => outgoing.add(lines));
  });
}

async function end(): Promise<void> {
  if (ending) return;
  ending = true;
  await lastWords();
  await delay(Math.max(0, lastHeard + lastRequestMs - performance.now()));
  const finished = session?.finish();
  socket?.close();
  await finished;
  // Past the library's exit handlers, which can crash while its threads still run.
  koffi.load(null).func("void _exit(int)")(0);
}

/** A page that is closed saves what the user was writing; that may still be on its way. */
async function lastWords(): Promise<void> {
  if (!socket || socket.readyState !== socket.OPEN) return;
  await Promise.race([once(socket, "close"), delay(lastWordsLimitMs)]);
}

function tell(message: FromLibraryProcess): void {
  if (process.connected) process.send?.(message);
}
