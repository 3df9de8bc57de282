import type { Account as Library } from "../../simulator/Account.ts";
import type { AnswerRule } from "../../simulator/AnswerRules.ts";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import { userIdOf } from "../../simulator/signIn/session.ts";
import { firstPhone } from "../../simulator/signIn/testNumbers.ts";
import type { Chat } from "../../simulator/state/Chat.ts";
import type { World } from "../../simulator/state/World.ts";
import { storeOnFiles } from "../../simulator/testing/storeOnFiles.ts";
import type { PreferenceValue } from "../../src/platform/Preferences.ts";
import { MemoryFiles } from "../../src/platform/testing/MemoryFiles.ts";
import { savedMessages } from "./deeds/places.ts";
import { Host } from "./Host.ts";
import { ProgramRun } from "./ProgramRun.ts";
import type { VirtualTime } from "./VirtualTime.ts";

/** How a run ends: the page is loaded anew, the window closed, the library alone dies, or everything stops at once. */
export type End = "reload" | "window" | "library" | "machine";

/** TDLib answers before it has written down what it was asked: so long it may forget it. */
const unwrittenMs = 1000;

/** Who may use the program, by their phones. Most machines have only the first of them. */
export const phones = [firstPhone, "12025550101"] as const;

/** A machine on which the program runs again and again, and the Telegram that outlives these runs. */
export class Machine {
  readonly disk = new Map<string, PreferenceValue>();
  /** So long the disk takes for a write, which may have to wait for the one before. */
  writeMs = 0;
  private host: Host | undefined;
  readonly browserStorage = new Map<string, string>();
  readonly files = new MemoryFiles();
  readonly answers: Record<string, AnswerRule> = {};
  readonly options: SimulatorOptions;
  isOffline = false;
  run!: ProgramRun;
  private readonly worlds = new Map<number, World>();

  constructor(
    readonly time: VirtualTime,
    onFault: (fault: string) => void,
    /** So many people have an account in the program. */
    readonly users: 1 | 2 = 1,
  ) {
    const { files, answers, worlds } = this;
    // Telegram's clock is right, whatever the machine's says.
    const now = () => Math.floor(time.now / 1000);
    this.options = { files: storeOnFiles(files), answers, worlds, history: 300, onFault, now };
    if (users === 1) return;
    for (const [slot, phone] of phones.entries())
      files.put(`/support/tdlib/${slot > 0 ? `account-${slot}/` : ""}td.binlog`, JSON.stringify({ phone }));
    this.disk.set("kestrum.accountSlots", ["0", "1"]);
  }

  async start(distance = 0): Promise<void> {
    this.time.forget();
    this.host ??= new Host(this.disk, this.time, this.writeMs);
    this.run = new ProgramRun(this, this.host, distance);
    await this.run.start();
  }

  /** What Telegram has, and the library. */
  get world(): World {
    return this.worldOf(0);
  }

  worldOf(user = 0): World {
    return this.worlds.get(userIdOf({ phone: phones[user]! }))!;
  }

  get allChats(): readonly Chat[] {
    return [...this.worlds.values()].flatMap(({ chats }) => [...chats.all]);
  }

  get library(): Library {
    return this.world.account;
  }

  /** All that ever bore this name, the newest last: a group may have become another one. */
  chats(title: string, user?: number): readonly Chat[] {
    const { chats, users } = this.worldOf(user);
    // Their chat with themselves is called like them.
    if (title === savedMessages) return [chats.get(users.me)];
    return [...chats.all].filter(({ record }) => record.title === title);
  }

  chat(title: string, user?: number): Chat {
    return this.chats(title, user).at(-1)!;
  }

  setOffline(isOffline: boolean): void {
    this.isOffline = isOffline;
    this.tellLine();
  }

  /** A client begins with the line as it was when its library started. */
  tellLine(): void {
    for (const account of this.library.host.accounts.values())
      if (!account.isClosed) account.setOnline(!this.isOffline);
  }

  /** Ends the run; the page hears of it unless the whole machine stops. Gives how it really went. */
  async end(how: End, patience: number): Promise<End> {
    const { run, time } = this;
    if (how === "library") {
      run.library.die();
      await time.pass(patience);
    }
    if (how !== "machine") {
      run.hide();
      await time.settle();
    }
    const isSudden = run.isDead;
    run.end();
    const ended = isSudden ? "machine" : how;
    // The host ends once its last write is done.
    if (ended === "window") await time.pass(2 * this.writeMs);
    else if (ended === "machine") this.host?.stop();
    if (ended === "window" || ended === "machine") this.host = undefined;
    return ended;
  }

  /** The library had answered for its newest message, and never wrote it down. */
  forgetNewest(): void {
    const since = (this.time.now - unwrittenMs) / 1000;
    for (const { messages, scheduled } of this.allChats) {
      const last = [...messages.written, ...scheduled.values()]
        .filter(({ sending_state, date }) => sending_state && date >= since)
        .at(-1);
      if (last && !scheduled.delete(last.id)) messages.remove(last.id);
    }
  }
}
