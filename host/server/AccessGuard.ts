import { randomBytes, timingSafeEqual } from "node:crypto";
import type { IncomingMessage } from "node:http";

const cookieName = "zelk";

/**
 * Decides who may talk to the host: only a browser that was let in with a code, and only for the
 * program's own page. Other web pages and other users of this machine reach the port too.
 */
export class AccessGuard {
  /**
   * The program lives below a path that nobody can guess. So the browser never sends the cookie to other
   * servers on this machine: cookies don't tell ports apart, but they do tell paths.
   */
  readonly basePath = `/${randomBytes(16).toString("hex")}/`;
  /** Lets a second start of the program ask for an address; it finds the key in the data directory. */
  readonly startKey = randomBytes(32).toString("hex");
  private readonly secret = randomBytes(32).toString("hex");
  private readonly codes = new Set<string>();

  constructor(private readonly port: number) {}

  private get origin(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  /** An address that opens the program once: command lines can be read by others. */
  newAddress(): string {
    const code = randomBytes(16).toString("hex");
    this.codes.add(code);
    return `${this.origin}/open?code=${code}`;
  }

  /** The header that lets a browser in, for a code that wasn't used yet. */
  exchange(code: string | null): string | null {
    if (code === null || !this.codes.delete(code)) return null;
    return `${cookieName}=${this.secret}; Path=${this.basePath}; HttpOnly; SameSite=Strict`;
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

  /** Browsers always name the origin of a page that opens a socket. */
  mayOpenSocket(request: IncomingMessage): boolean {
    return request.headers.origin !== undefined && this.isAddressedHere(request) && this.hasSecret(request);
  }
}

function isSame(a: string, b: string): boolean {
  const [left, right] = [Buffer.from(a), Buffer.from(b)];
  return left.length === right.length && timingSafeEqual(left, right);
}
