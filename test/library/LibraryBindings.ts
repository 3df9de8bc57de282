import { exportSessionString } from "../../host/tdlib/sessionStrings.ts";
import { closedClientId } from "../../protocol/tdSocket.ts";
import { Deferred } from "../../src/base/Deferred.ts";
import type { TdBindings } from "../../src/tdlib/TdBindings.ts";
import type { TelegramLine } from "../telegram/line/TelegramLine.ts";
import { IsolatedLibrary } from "./IsolatedLibrary.ts";
import { sessionString as seededSession, writeSeededDatabase } from "./seededAccount.ts";

/** The real library in the place where the program expects it, in a process of its own. */
export class LibraryBindings implements TdBindings {
  readonly hasSessionStrings = true;
  readonly lost: Promise<Error>;
  private readonly loss = new Deferred<Error>();
  private readonly library: IsolatedLibrary;
  private readonly closing = new Map<number, Deferred<void>>();

  /** Resolves when the process has loaded the library. */
  get started(): Promise<void> {
    return this.library.ready;
  }

  /** Without a line to Telegram it is alone. */
  constructor(line?: TelegramLine) {
    this.library = new IsolatedLibrary((error) => this.loss.resolve(error), line);
    this.lost = this.loss.promise;
  }

  createClientId(): number {
    const id = this.library.createClientId();
    this.closing.set(id, new Deferred());
    return id;
  }

  send(clientId: number, request: string): void {
    this.library.send(clientId, request);
  }

  /** The library's process has set its log by itself. */
  async execute(): Promise<null> {
    return null;
  }

  receive(listener: (text: string) => void): void {
    this.library.onReceive((lines) => {
      for (const line of lines.split("\n")) {
        listener(line);
        this.closing.get(closedClientId(line) ?? 0)?.resolve();
      }
    });
  }

  async exportSessionString(path: string, apiId: number, userId: number): Promise<string> {
    return exportSessionString(path, apiId, userId);
  }

  /** Nobody can ask Telegram here who the account is, so its database comes with the answer. */
  async importSessionString(session: string, path: string): Promise<void> {
    if (session !== seededSession) throw new Error("Only the seeded account can be imported");
    writeSeededDatabase(path);
  }

  async whenClosed(clientId: number): Promise<void> {
    await this.closing.get(clientId)?.promise;
  }

  /** Ends the process, as a crash would. */
  close(): Promise<void> {
    return this.library.close();
  }
}
