/**
 * TDLib's JSON interface as the host's TDLib process sees it: the native library or the simulator.
 * Texts are JSON, one object each. Nothing here waits.
 */
export interface TdLibrary {
  /** Ids count up from 1: the page numbers its clients by itself and relies on it. */
  createClientId(): number;
  /** Hands over one request. Its reply and all updates come through `onReceive`, each with "@client_id". */
  send(clientId: number, request: string): void;
  /** Runs one of TDLib's synchronous requests; null when the library gives no answer. */
  execute(request: string): string | null;
  /**
   * Starts delivery. Called once, before the first `send`; one call for each object, in TDLib's order.
   * A call may also bring several objects, one on each line.
   */
  onReceive(listener: (text: string) => void): void;
  /** Ends delivery and releases timers and threads. Clients that are still open are not closed first. */
  close(): void;
  /** Absent where accounts have no database file that a session could be read from. */
  readonly sessionStrings?: SessionStrings;
}

/** Accounts as texts: what a database file needs to be signed in. As good as a password. */
export interface SessionStrings {
  exportSessionString(binlogPath: string, apiId: number, userId: number): string;
  importSessionString(sessionString: string, binlogPath: string): void;
}
