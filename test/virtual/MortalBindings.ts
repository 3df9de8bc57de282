import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";

type Options = ConstructorParameters<typeof SimulatedBindings>[0];

/** What a library's life depends on. */
export interface Fate {
  /** Something happens at which everything may stop. False once it has. */
  goesOn(): boolean;
  /** Runs something in the page's next task. */
  nextTask(run: () => void): void;
}

/** A library that may end at any moment, with or without its page. */
export class MortalBindings extends SimulatedBindings {
  private isDead = false;
  private tellLost = (_: Error) => {};
  override readonly lost = new Promise<Error>((resolve) => {
    this.tellLost = resolve;
  });

  constructor(
    private readonly fate: Fate,
    options: Options,
  ) {
    super(options);
  }

  override send(clientId: number, request: string): void {
    // Requests leave the page in its next task.
    this.fate.nextTask(() => {
      if (this.fate.goesOn() && !this.isDead) super.send(clientId, request);
    });
  }

  override receive(listener: (text: string) => void): void {
    super.receive((text) => {
      if (this.fate.goesOn() && !this.isDead) listener(text);
    });
  }

  protected override nextTask(run: () => void): void {
    this.fate.nextTask(run);
  }

  /** Its page hears of it and lives on. */
  die(): void {
    this.isDead = true;
    this.dispose();
    this.tellLost(new Error("The library died"));
  }
}
