/*
 * Drives a simulator of its own through the string interface that the program uses for the
 * library. Requests go in through send as JSON and are noted in sent; texts come back through
 * receive, which passes them to the listener by way of Slices. That same way out notices the
 * closed state, so whenClosed can only learn of an ending after receive has been called.
 */
import { isAnswer } from "../../protocol/tdSocket.ts";
import { nextTask } from "../../src/base/nextTask.ts";
import { Slices } from "../../src/platform/host/Slices.ts";
import type { TdBindings } from "../../src/tdlib/TdBindings.ts";
import { createSimulator } from "../createSimulator.ts";
import type { SimulatorOptions } from "../SimulatorOptions.ts";

/** The page's view of the library, straight over the simulator: for tests of models without a host. */
export class SimulatedBindings implements TdBindings {
  readonly hasSessionStrings = true;
  /**
   * Never settles: nothing here reports the library as lost.
   */
  readonly lost = new Promise<Error>(() => {});
  private readonly library;
  /** Every request as it was sent, for tests that look at the road and not only at the result. */
  readonly sent: { readonly "@type": string; readonly [key: string]: unknown }[] = [];
  private readonly closed = new Set<number>();
  private readonly waiting = new Map<number, () => void>();
  /**
   * Clients that have been sent at least one request. The others have nothing to close, so
   * whenClosed doesn't wait for them.
   */
  private readonly begun = new Set<number>();

  constructor(options: SimulatorOptions = {}) {
    this.library = createSimulator(options);
  }

  createClientId(): number {
    return this.library.createClientId();
  }

  send(clientId: number, request: string): void {
    this.begun.add(clientId);
    this.sent.push(JSON.parse(request));
    this.library.send(clientId, request);
  }

  async execute(request: string): Promise<string | null> {
    return this.library.execute(request);
  }

  receive(listener: (text: string) => void): void {
    const texts = new Slices<string>(
      (text) => {
        // The search in the raw text spares parsing the texts that don't speak of closing. The
        // state is noted before the listener runs, so a listener that calls whenClosed finds the
        // client closed already.
        if (text.includes('"authorizationStateClosed"')) this.noteClosed(JSON.parse(text));
        listener(text);
      },
      isAnswer,
      (run) => this.nextTask(run),
    );
    this.library.onReceive((text) => texts.add([text]));
  }

  protected nextTask(run: () => void): void {
    nextTask(run);
  }

  private noteClosed(update: { "@client_id": number }): void {
    this.closed.add(update["@client_id"]);
    // The entry stays in the map, which does no harm: resolving a promise again has no effect.
    this.waiting.get(update["@client_id"])?.();
  }

  whenClosed(clientId: number): Promise<void> {
    if (this.closed.has(clientId) || !this.begun.has(clientId)) return Promise.resolve();
    return new Promise((resolve) => this.waiting.set(clientId, resolve));
  }

  async exportSessionString(binlogPath: string, apiId: number, userId: number): Promise<string> {
    return this.library.sessionStrings!.exportSessionString(binlogPath, apiId, userId);
  }

  async importSessionString(sessionString: string, binlogPath: string): Promise<void> {
    this.library.sessionStrings!.importSessionString(sessionString, binlogPath);
  }

  /** Ends all timers of the simulator. */
  dispose(): void {
    this.library.close();
  }
}
