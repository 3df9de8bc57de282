import type { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import type { WebSocket } from "ws";
import type { Hello, HostServices, ReadablePart, Welcome } from "../../protocol/HostServices.ts";
import type { LibraryProcess } from "./LibraryProcess.ts";
import { PageSession, readMessage, sendTo } from "./PageSession.ts";

/** What a page needs to begin, apart from what belongs to its session alone. */
type Surroundings = () => Omit<Welcome, "sessionId" | "hasSessionStrings">;

/** Sees to it that one window at a time runs the program, each with a library process of its own. */
export class SessionKeeper {
  private current: PageSession | null = null;
  private prepared: LibraryProcess;
  private isStopping = false;
  /** Windows that ask at the same time are answered one after the other. */
  private queue: Promise<void> = Promise.resolve();
  /** What pages asked the host for and isn't done yet. Most goes on when its page is gone. */
  private readonly work = new Set<Promise<void>>();

  constructor(
    private readonly startLibrary: () => LibraryProcess,
    private readonly services: HostServices,
    private readonly surroundings: Surroundings,
  ) {
    this.prepared = startLibrary();
  }

  get isInUse(): boolean {
    return this.current !== null;
  }

  /** Takes a page's socket for services; its first message says what it wants. */
  accept(socket: WebSocket): void {
    socket.on("error", () => socket.terminate());
    socket.once("message", (data: Buffer) => {
      const hello = readMessage<Hello>(socket, data);
      if (hello)
        this.queue = this.queue.then(() => this.greet(socket, hello)).catch((error) => console.error(error));
    });
  }

  attachLibrary(sessionId: string | null, request: IncomingMessage, socket: Socket, head: Buffer): boolean {
    return this.current?.id === sessionId && this.current.attachLibrary(request, socket, head);
  }

  /** Asks the page that runs the program where a file's bytes lie. */
  async wantPart(...asked: Parameters<PageSession["wantPart"]>): Promise<ReadablePart | null> {
    return (await this.current?.wantPart(...asked)) ?? null;
  }

  /** Ends everything; resolves when the accounts are closed. */
  async stop(): Promise<void> {
    this.isStopping = true;
    await Promise.all([this.current?.end("hostStopped"), this.prepared.end()]);
  }

  /** After the end: resolves when all that pages asked for until then is done, such as what they wanted on the disk. */
  async finishWork(): Promise<void> {
    await Promise.all(this.work);
  }

  private async greet(socket: WebSocket, hello: Hello): Promise<void> {
    if (this.current && !hello.takeOver && (await this.current.isAlive())) {
      sendTo(socket, { busy: true });
      socket.close();
      return;
    }
    await this.current?.end("takenOver");
    if (this.isStopping || socket.readyState !== socket.OPEN) return;

    const library = this.prepared;
    let hasSessionStrings: boolean;
    try {
      ({ hasSessionStrings } = await library.ready);
    } catch (error) {
      console.error((error as Error).message);
      sendTo(socket, { ended: "libraryMissing" });
      socket.close();
      await library.end();
      this.prepareNext();
      return;
    }
    if (socket.readyState !== socket.OPEN) return;
    const session = new PageSession(socket, library, this.services, (work) => {
      this.work.add(work);
      void work.then(() => this.work.delete(work));
    });
    this.current = session;
    void session.ended.then(() => {
      this.current = null;
      this.prepareNext();
    });
    sendTo(socket, { welcome: { ...this.surroundings(), sessionId: session.id, hasSessionStrings } });
  }

  /** Starting takes a moment that the next page then needn't wait for. */
  private prepareNext(): void {
    if (!this.isStopping) this.prepared = this.startLibrary();
  }
}
