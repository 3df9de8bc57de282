import type { Account as Library } from "../../simulator/Account.ts";
import type { AnswerRule } from "../../simulator/AnswerRules.ts";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import type { Chat } from "../../simulator/state/Chat.ts";
import type { World } from "../../simulator/state/World.ts";
import { storeOnFiles } from "../../simulator/testing/storeOnFiles.ts";
import type { PreferenceValue } from "../../src/platform/Preferences.ts";
import { MemoryFiles } from "../../src/platform/testing/MemoryFiles.ts";
import { Host } from "./Host.ts";
import { ProgramRun } from "./ProgramRun.ts";
import type { VirtualTime } from "./VirtualTime.ts";

/** How a run ends: the page is loaded anew, the window closed, the library alone dies, or everything stops at once. */
export type End = "reload" | "window" | "library" | "machine";

/** TDLib answers before it has written down what it was asked: so long it may forget it. */
const unwrittenMs = 1000;

/** A machine on which the program runs again and again, and the Telegram that outlives these runs. */
export class Machine {
  readonly disk = new Map<string, PreferenceValue>();
  /** So long the disk takes for a write. */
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
    history = 300,
  ) {
    const { files, answers, worlds } = this;
    this.options = { files: storeOnFiles(files), answers, worlds, history, onFault };
  }

  async start(distance = 0): Promise<void> {
    this.time.forget();
    this.host ??= new Host(this.disk, this.time, this.writeMs);
    this.run = new ProgramRun(this, this.host, distance);
    await this.run.start();
  }

  /** What Telegram has, and the library. */
  get world(): World {
    return [...this.worlds.values()][0]!;
  }

  get library(): Library {
    return this.world.account;
  }

  /** All that ever bore this name, the newest last: a group may have become another one. */
  chats(title: string): readonly Chat[] {
    return [...this.world.chats.all].filter(({ record }) => record.title === title);
  }

  chat(title: string): Chat {
    return this.chats(title).at(-1)!;
  }

  setOffline(isOffline: boolean): void {
    this.isOffline = isOffline;
    this.library.setOnline(!isOffline);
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
    if (ended === "window") await time.pass(this.writeMs);
    if (ended === "window" || ended === "machine") this.host = undefined;
    return ended;
  }

  /** The library had answered for its newest message, and never wrote it down. */
  forgetNewest(): void {
    const since = (this.time.now - unwrittenMs) / 1000;
    for (const { messages, scheduled } of this.world.chats.all) {
      const last = [...messages.written, ...scheduled.values()]
        .filter(({ sending_state, date }) => sending_state && date >= since)
        .at(-1);
      if (last && !scheduled.delete(last.id)) messages.remove(last.id);
    }
  }
}
