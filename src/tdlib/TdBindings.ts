/**
 * The native library as the page sees it. Only `TdClient` uses it. Client ids are handed out ahead
 * of time, so creating a client needs no answer; everything sent arrives in the order of the calls.
 *
 * The page never hears of a client that the host closed by itself (page reload, shut-down): to the
 * page a "closed" means a log-out.
 */
export interface TdBindings {
  createClientId(): number;
  send(clientId: number, request: string): void;
  /** Runs one of TDLib's synchronous requests; null when the library gives no answer. */
  execute(request: string): Promise<string | null>;
  /** Starts delivery: one JSON text for each object, in TDLib's own order, on this thread. */
  receive(listener: (text: string) => void): void;
  exportSessionString(binlogPath: string, apiId: number, userId: number): Promise<string>;
  importSessionString(sessionString: string, binlogPath: string): Promise<void>;
  /** Whether export and import can work at all. */
  readonly hasSessionStrings: boolean;
  /**
   * Resolves when the client's database is closed and its directory may be deleted or used again,
   * or after a limit. At once for a client that never began.
   */
  whenClosed(clientId: number): Promise<void>;
  /**
   * Resolves once, never fails: the library's process died or the way to it broke, for good. The
   * error says which, in a sentence fit for the screen. What had arrived before is delivered first.
   * From then on `send` does nothing, and whatever returns a promise fails with this same error.
   */
  readonly lost: Promise<Error>;
}
