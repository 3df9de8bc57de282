import { authKeySize, decodeSessionString, encodeSessionString } from "../../protocol/sessionString.ts";
import type { SessionStrings } from "../../protocol/TdLibrary.ts";
import type { AccountHost } from "../Account.ts";
import { type Session, sessionFile, userIdOf } from "./session.ts";
import { firstPhone } from "./testNumbers.ts";

/** Sessions as texts. In the place of a login key they carry who is signed in. */
export class SimulatedSessionStrings implements SessionStrings {
  constructor(private readonly host: AccountHost) {}

  exportSessionString(binlogPath: string, apiId: number, userId: number): string {
    const account = [...this.host.accounts.values()].findLast(
      (one) => !one.isClosed && sessionFile(one) === binlogPath,
    );
    const session = account?.session;
    if (!session || userIdOf(session) !== userId)
      throw new Error("The TDLib database file holds no session of this user");
    const authKey = new Uint8Array(authKeySize);
    authKey.set(new TextEncoder().encode(JSON.stringify(session)));
    return encodeSessionString({ dcId: 2, apiId, userId, authKey, isBot: false });
  }

  importSessionString(sessionString: string, binlogPath: string): void {
    const { userId, authKey } = decodeSessionString(sessionString);
    const session: Session = { ...described(authKey), me: userId };
    const bytes = new TextEncoder().encode(JSON.stringify(session));
    this.host.sessionImport = this.host.store.write(binlogPath, bytes);
  }
}

/** An invented string signs the first person in. */
function described(authKey: Uint8Array): Session {
  try {
    return JSON.parse(new TextDecoder().decode(authKey).replace(/\0+$/, "")) as Session;
  } catch {
    return { phone: firstPhone };
  }
}
