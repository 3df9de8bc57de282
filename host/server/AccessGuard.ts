import { randomBytes, timingSafeEqual } from "node:crypto";
import type { IncomingMessage } from "node:http";

const cookieName = "zelk";
/** An address is for a browser that starts right now. */
export const codeLifeMs = 60_000;

/**
 * Decides who may talk to the host: only a browser that was let in with a code, and only for the
 * program's own page. Other web pages and other users of this machine reach the port too.
 */
export class AccessGuard {
  /**
   * The program lives below a path that nobody can guess. So the browser never sends the cookie to other
   * servers on this machine: cookies don't tell ports apart, but they do tell paths. It ends with the directory's name,
   * so that the page knows what in the browser's storage is its own.
   */
  readonly basePath: string;
  /** Lets a second start of the program ask for an address; it finds the key in the data directory. */
  readonly startKey = randomBytes(32).toString("hex");
  private readonly secret = randomBytes(32).toString("hex");
  /** For each code that wasn't used yet, how many windows it is for. */
  private readonly codes = new Map<string, number>();
  private windowCode = "";

  constructor(
    private readonly port: number,
    directoryName: string,
  ) {
    this.basePath = `/${randomBytes(16).toString("hex")}/${directoryName}/`;
  }

  private get origin(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  /** An address that opens the program once. */
  newAddress(): string {
    return this.addressWith(this.newCode());
  }

  /**
   * The same for the program's window. Two that open at the same time read the same file: then its code counts
   * once for each.
   */
  newWindowAddress(): string {
    const windows = this.codes.get(this.windowCode);
    if (windows === undefined) this.windowCode = this.newCode();
    else this.codes.set(this.windowCode, windows + 1);
    return this.addressWith(this.windowCode);
  }

  /** Whether a window was promised that hasn't come yet. */
  get awaitsWindow(): boolean {
    return this.codes.has(this.windowCode);
  }

  /** The header that lets a browser in, for a code that still counts. */
  exchange(code: string | null): string | null {
    const uses = code === null ? undefined : this.codes.get(code);
    if (code === null || uses === undefined) return null;
    if (uses > 1) this.codes.set(code, uses - 1);
    else this.codes.delete(code);
    // Not "Strict": the window comes from a file, which to the browser is another site.
    return `${cookieName}=${this.secret}; Path=${this.basePath}; HttpOnly; SameSite=Lax`;
  }

  /** Whether a request was meant for this server, and not sent by another site. */
  isAddressedHere({ headers }: IncomingMessage): boolean {
    return (
      headers.host === `127.0.0.1:${this.port}` &&
      (headers.origin === undefined || headers.origin === this.origin)
    );
  }

  hasSecret({ headers }: IncomingMessage): boolean {
    const cookies = (headers.cookie ?? "").split(/;\s*/);
    return cookies.some((cookie) => isSame(cookie, `${cookieName}=${this.secret}`));
  }

  hasStartKey({ headers }: IncomingMessage): boolean {
    return isSame(headers.authorization ?? "", `Bearer ${this.startKey}`);
  }

  private newCode(): string {
    const code = randomBytes(16).toString("hex");
    this.codes.set(code, 1);
    setTimeout(() => this.codes.delete(code), codeLifeMs).unref();
    return code;
  }

  private addressWith(code: string): string {
    return `${this.origin}/open?code=${code}`;
  }

  /** Browsers always name the origin of a page that opens a socket. */
  mayOpenSocket(request: IncomingMessage): boolean {
    return request.headers.origin !== undefined && this.isAddressedHere(request) && this.hasSecret(request);
  }
}

function isSame(a: string, b: string): boolean {
  const [left, right] = [Buffer.from(a), Buffer.from(b)];
  return left.length === right.length && timingSafeEqual(left, right);
}
