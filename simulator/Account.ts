import type * as td from "../protocol/generated/td.ts";
import type { FileStore } from "./core/FileStore.ts";
import { type Received, Refusal, type Registry, refuse, UnexpectedCall } from "./core/requests.ts";
import type { Scheduler } from "./core/Scheduler.ts";
import { checkResult, isFunction, type Json, readRequest, resultTypeOf } from "./core/schema.ts";
import type { SimulatorOptions } from "./SimulatorOptions.ts";
import type { SignIn } from "./signIn/SignIn.ts";
import type { Session } from "./signIn/session.ts";
import type { OwnWords } from "./state/OwnWords.ts";
import { initialOptions } from "./state/options.ts";
import type { World } from "./state/World.ts";

type Parameters = Received<td.setTdlibParameters>;

export interface AccountHost {
  readonly options: SimulatorOptions;
  readonly store: FileStore;
  readonly scheduler: Scheduler;
  readonly registry: Registry;
  /** All that were ever opened. */
  readonly accounts: ReadonlyMap<number, Account>;
  /** A session that is being put into a database file, for an account that is opened next. */
  sessionImport?: Promise<void>;
  /** The account that shows this link to be signed in with. */
  waitingForLink(link: string): Account | undefined;
  post(text: string): void;
  fault(text: string): void;
}

/** One TDLib client: a database directory and whoever is signed in there. */
export class Account {
  parameters: Parameters | null = null;
  state: td.AuthorizationState = { "@type": "authorizationStateWaitTdlibParameters" };
  connection: td.ConnectionState = { "@type": "connectionStateConnecting" };
  readonly settings = new Map<string, td.OptionValue>(Object.entries(initialOptions));
  readonly proxies = new Map<number, td.addedProxy>();
  signIn: SignIn | null = null;
  /** Who is signed in. */
  session: Session | null = null;
  ownWords: OwnWords | null = null;
  private signedIn: World | null = null;
  private begun = false;
  private online: Promise<void> = Promise.resolve();
  private goOnline: (() => void) | null = null;

  constructor(
    readonly clientId: number,
    readonly host: AccountHost,
  ) {}

  get options(): SimulatorOptions {
    return this.host.options;
  }

  get isClosed(): boolean {
    return this.state["@type"] === "authorizationStateClosed";
  }

  /** What the account sees; only a signed-in one sees anything. */
  get world(): World {
    if (this.signedIn) return this.signedIn;
    if (!this.parameters) {
      return refuse(400, "Initialization parameters are needed: call setTdlibParameters first");
    }
    return refuse(401, "Unauthorized");
  }

  get worldIfAny(): World | null {
    return this.signedIn;
  }

  setWorld(world: World | null): void {
    this.signedIn = world;
  }

  now(): number {
    return this.options.now?.() ?? Math.floor(Date.now() / 1000);
  }

  /** Nothing follows the news that the account is closed. */
  emit(update: td.Update): void {
    if (this.isClosed) return;
    this.ownWords?.follow(update);
    this.deliver(update, "Update");
  }

  setState(state: td.AuthorizationState): void {
    if (this.isClosed) return;
    this.emit({ "@type": "updateAuthorizationState", authorization_state: state });
    this.state = state;
  }

  setConnection(state: td.ConnectionState): void {
    this.connection = state;
    this.emit({ "@type": "updateConnectionState", state });
  }

  setOption(name: string, value: td.OptionValue): void {
    this.settings.set(name, value);
    this.emit({ "@type": "updateOption", name, value });
  }

  /** Resolves when an answer of Telegram could have come; without a network that is later. */
  async serverDelay(): Promise<void> {
    const latency = this.options.latency ?? 0;
    if (latency > 0) await this.host.scheduler.wait(latency);
    await this.online;
  }

  setOnline(isOnline: boolean): void {
    if (isOnline === (this.goOnline === null)) return;
    if (isOnline) {
      this.setConnection({ "@type": "connectionStateConnecting" });
      this.goOnline?.();
      this.goOnline = null;
      void this.serverDelay().then(() => this.setConnection({ "@type": "connectionStateReady" }));
    } else {
      this.online = new Promise((resolve) => {
        this.goOnline = resolve;
      });
      this.setConnection({ "@type": "connectionStateWaitingForNetwork" });
    }
  }

  /** Does something a while later, unless the account is gone by then. */
  later(milliseconds: number, run: () => void): void {
    const world = this.signedIn;
    this.host.scheduler.after(milliseconds, () => {
      if (!this.isClosed && this.signedIn === world) run();
    });
  }

  async receive(request: Json): Promise<void> {
    const name = String(request["@type"]);
    const extra = request["@extra"];
    this.begin();
    try {
      if (this.isClosed) refuse(500, "Request aborted");
      this.deliver(await this.answer(name, request), resultTypeOf(name), extra);
    } catch (error) {
      if (!(error instanceof Refusal)) {
        this.host.fault(`${name}: ${error instanceof Error ? (error.stack ?? error.message) : error}`);
      }
      const code = error instanceof Refusal ? error.code : 500;
      const text = error instanceof Error ? error.message : String(error);
      const message = error instanceof UnexpectedCall ? `Call to ${name} unexpected` : text;
      this.deliver({ "@type": "error", code, message }, "error", extra);
    }
  }

  /** TDLib's first words, sent when a client gets its first request. */
  private begin(): void {
    if (this.begun) return;
    this.begun = true;
    for (const name of ["version", "commit_hash"]) {
      const value = this.settings.get(name);
      if (value) this.emit({ "@type": "updateOption", name, value });
    }
    this.setState(this.state);
  }

  private async answer(name: string, request: Json): Promise<unknown> {
    const faults: string[] = [];
    if (!isFunction(name)) {
      this.host.fault(`"${name}" is not a request of TDLib`);
      return refuse(400, `Failed to parse JSON object as TDLib request: Unknown class "${name}"`);
    }
    const read = readRequest(request, { fault: (text) => faults.push(text) });
    if (faults.length > 0) {
      for (const fault of faults) this.host.fault(fault);
      return refuse(400, faults.join("; "));
    }
    const registered = this.host.registry[name];
    if (!registered) {
      this.host.fault(`The simulator doesn't know "${name}" yet`);
      return refuse(400, `${name} is not simulated`);
    }
    if (registered.asksServer) await this.serverDelay();
    return registered.handle(this, read as never);
  }

  private deliver(object: unknown, type: string, extra?: unknown): void {
    const world = this.signedIn;
    checkResult(object, type, {
      fault: (text) => this.host.fault(text),
      mention: world ? (kind, id) => world.announce(kind, id) : undefined,
    });
    this.host.post(
      JSON.stringify({
        ...(object as object),
        "@client_id": this.clientId,
        ...(extra === undefined ? {} : { "@extra": extra }),
      }),
    );
  }
}
