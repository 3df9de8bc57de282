import type * as td from "../protocol/generated/td.ts";
import type { AnswerRules } from "./AnswerRules.ts";
import type { FileStore } from "./core/FileStore.ts";
import { type Received, Refusal, type Registry, refuse, UnexpectedCall } from "./core/requests.ts";
import type { Scheduler } from "./core/Scheduler.ts";
import { ServerLine } from "./core/ServerLine.ts";
import { checkResult, isFunction, type Json, readRequest, resultTypeOf } from "./core/schema.ts";
import type { Portions, SimulatorOptions } from "./SimulatorOptions.ts";
import type { SignIn } from "./signIn/SignIn.ts";
import type { Session } from "./signIn/session.ts";
import type { OwnWords } from "./state/OwnWords.ts";
import { initialOptions } from "./state/options.ts";
import { skipMany } from "./state/skipMany.ts";
import type { World } from "./state/World.ts";

type Parameters = Received<td.setTdlibParameters>;

export interface AccountHost {
  readonly options: SimulatorOptions;
  readonly rules: AnswerRules;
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

/** A request that hasn't been answered yet. */
interface Asked {
  readonly name: string;
  readonly extra: unknown;
}

/** One TDLib client: a database directory and whoever is signed in there. */
export class Account {
  parameters: Parameters | null = null;
  state: td.AuthorizationState = { "@type": "authorizationStateWaitTdlibParameters" };
  readonly settings = new Map<string, td.OptionValue>(Object.entries(initialOptions));
  readonly proxies = new Map<number, td.addedProxy>();
  signIn: SignIn | null = null;
  /** Who is signed in. */
  session: Session | null = null;
  ownWords: OwnWords | null = null;
  private signedIn: World | null = null;
  private begun = false;
  readonly server: ServerLine;
  private readonly unanswered = new Set<Asked>();
  /** Ends when the request before is worked off. */
  private turn: Promise<void> = Promise.resolve();
  /** What happened during a break, until all of it has. */
  private held: td.Update[] | null = null;

  constructor(
    readonly clientId: number,
    readonly host: AccountHost,
  ) {
    this.server = new ServerLine(host.scheduler, host.rules, host.options.latency ?? 0);
    if (host.options.isOffline) this.server.cut();
  }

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
    if (this.held) {
      this.held.push(update);
      return;
    }
    this.ownWords?.follow(update);
    this.deliver(update, "Update");
  }

  setState(state: td.AuthorizationState): void {
    if (this.isClosed) return;
    this.emit({ "@type": "updateAuthorizationState", authorization_state: state });
    this.state = state;
  }

  setConnection(state: td.ConnectionState): void {
    this.emit({ "@type": "updateConnectionState", state });
  }

  setOption(name: string, value: td.OptionValue): void {
    this.settings.set(name, value);
    this.emit({ "@type": "updateOption", name, value });
  }

  /** For what TDLib doesn't know itself; fails when Telegram refuses. */
  askServer(name: td.$FunctionName): Promise<void> {
    return this.server.ask(name, undefined, () => {});
  }

  /** Tells that the connection stands, once it could. */
  async connect(): Promise<void> {
    await this.server.answer("connect");
    this.hearMissed();
    this.signedIn?.untoldDrafts.tellAll();
    for (const act of this.signedIn?.toDo ?? []) act();
    this.setConnection({ "@type": "connectionStateReady" });
  }

  private hearMissed(): void {
    void this.catchUp(this.signedIn?.missed.splice(0) ?? []);
  }

  /**
   * Has everything happen that happened during a break, and tells of it as TDLib does. Of much, Telegram gives a part
   * at a time.
   */
  async catchUp(missed: readonly (() => void)[], portions?: Portions): Promise<void> {
    const { signedIn: world } = this;
    if (!world) return;
    const { size, pause } = portions ?? { size: missed.length, pause: 0 };
    for (let left = missed; ; await this.host.scheduler.wait(pause)) {
      const portion = left.slice(0, size);
      left = left.slice(size);
      world.readMarks.catchUp(() => this.tellTogether(world, portion), left.length === 0);
      if (left.length === 0) return;
    }
  }

  private tellTogether(world: World, happenings: readonly (() => void)[]): void {
    const updates: td.Update[] = [];
    this.held = updates;
    for (const happen of happenings) happen();
    this.held = null;
    for (const update of skipMany(world, updates)) this.emit(update);
  }

  /** Something happens on the servers: the account hears of it now, or when the line is back. */
  hear(happen: () => void): void {
    const { missed } = this.world;
    if (this.server.isOnline && missed.length === 0) happen();
    else missed.push(happen);
  }

  setOnline(isOnline: boolean): void {
    if (isOnline === this.server.isOnline) return;
    if (isOnline) {
      this.setConnection({ "@type": "connectionStateConnecting" });
      // On the servers it was there before anything that waited for the line.
      if (this.signedIn?.missed.length) this.hearMissed();
      this.server.connect();
      void this.connect();
    } else {
      this.server.cut();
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

  /** Requests are worked off in their order; those that ask the servers let the next ones pass. */
  receive(request: Json): void {
    this.turn = this.turn.then(() => this.workOff(request));
  }

  /** Refuses whatever waits for an answer, as a client does that closes. */
  abort(): void {
    for (const asked of this.unanswered) this.refuse(asked, new Refusal(500, "Request aborted"));
  }

  private workOff(request: Json): Promise<void> | void {
    const name = String(request["@type"]);
    const asked = { name, extra: request["@extra"] };
    this.unanswered.add(asked);
    this.begin();
    try {
      if (this.isClosed) refuse(500, "Request aborted");
      const { answeredBy, handle, read } = this.read(name, request);
      const answer = () => this.reply(asked, handle(this, read as never));
      const refusal = answeredBy === "library" && this.server.refusalAtOnce(name);
      if (refusal) throw refusal;
      const answered = answeredBy === "server" ? this.server.ask(name, read.chat_id, answer) : answer();
      const done = answered?.catch((error) => this.refuse(asked, error));
      if (answeredBy === "library") return done;
    } catch (error) {
      this.refuse(asked, error);
    }
  }

  /** What is known at once is told at once, before anything can change. */
  private reply(asked: Asked, result: unknown): Promise<void> | void {
    if (result instanceof Promise) return result.then((object) => this.reply(asked, object));
    if (this.unanswered.delete(asked)) this.deliver(result, resultTypeOf(asked.name), asked.extra);
  }

  private refuse(asked: Asked, error: unknown): void {
    if (!(error instanceof Refusal))
      this.host.fault(`${asked.name}: ${error instanceof Error ? (error.stack ?? error.message) : error}`);
    const code = error instanceof Refusal ? error.code : 500;
    const text = error instanceof Error ? error.message : String(error);
    const message = error instanceof UnexpectedCall ? `Call to ${asked.name} unexpected` : text;
    if (this.unanswered.delete(asked))
      this.deliver({ "@type": "error", code, message }, "error", asked.extra);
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

  private read(name: string, request: Json) {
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
    return { ...registered, read };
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
