import { setTimeout as delay } from "node:timers/promises";
import type { SessionStrings, TdLibrary } from "../../protocol/TdLibrary.ts";
import { closedClientId, type TdCallAnswer, type TdCallMessage } from "../../protocol/tdSocket.ts";

/** Longer, and the next session would wait for nothing: the library closes within milliseconds. */
const closeLimitMs = 5000;

/** One page's use of the library: carries lines between both and closes the clients in the end. */
export class LibrarySession {
  /** Clients whose database may be open. */
  private readonly open = new Set<number>();
  private created = 0;
  private deliver: ((lines: string) => void) | null = null;
  private whenAllClosed: (() => void) | null = null;

  constructor(
    private readonly library: TdLibrary,
    private readonly sessionStrings: SessionStrings | undefined,
  ) {
    library.onReceive((lines) => {
      if (lines.includes("authorizationStateClosed")) this.noteClosed(lines);
      this.deliver?.(lines);
    });
  }

  attach(deliver: (lines: string) => void): void {
    this.deliver = deliver;
  }

  /** Works off the lines of one message from the page. */
  receive(lines: string): void {
    for (const line of lines.split("\n")) {
      const split = line.indexOf(" ");
      const head = line.slice(0, split);
      const text = line.slice(split + 1);
      if (head.startsWith("#")) this.deliver?.(`${head} ${JSON.stringify(this.answer(JSON.parse(text)))}`);
      else this.send(Number(head), text);
    }
  }

  /** Closes what is open, and tells the page nothing of it: it would take that for a log-out. */
  async finish(): Promise<void> {
    this.deliver = null;
    if (this.open.size === 0) return;
    const allClosed = new Promise<void>((resolve) => {
      this.whenAllClosed = resolve;
    });
    for (const clientId of this.open) this.library.send(clientId, '{"@type":"close"}');
    await Promise.race([allClosed, delay(closeLimitMs)]);
  }

  private send(clientId: number, request: string): void {
    // To 0, the page's name for no client, the library answers that there is none.
    if (!Number.isSafeInteger(clientId) || clientId < 0) return;
    // The page counts its clients by itself, so that making one needs no answer.
    while (this.created < clientId) {
      this.created = this.library.createClientId();
      // Not at each request: one that closed reports it only once.
      this.open.add(this.created);
    }
    this.library.send(clientId, request);
  }

  private answer({ call, args }: TdCallMessage): TdCallAnswer {
    try {
      return { result: this.call(call, args) ?? null };
    } catch (error) {
      return { error: error instanceof Error ? error.message : String(error) };
    }
  }

  private call(name: TdCallMessage["call"], args: readonly unknown[]): unknown {
    if (name === "execute") return this.library.execute(String(args[0]));
    if (!this.sessionStrings) throw new Error("Session strings are unavailable here");
    if (name === "exportSessionString")
      return this.sessionStrings.exportSessionString(String(args[0]), Number(args[1]), Number(args[2]));
    return this.sessionStrings.importSessionString(String(args[0]), String(args[1]));
  }

  private noteClosed(lines: string): void {
    for (const line of lines.split("\n")) {
      const clientId = closedClientId(line);
      if (clientId !== undefined) this.open.delete(clientId);
    }
    if (this.open.size === 0) this.whenAllClosed?.();
  }
}
