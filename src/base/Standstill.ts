import { createContext } from "react";

/** While it lasts, the views within keep what they show; at its end they hear that something changed. */
export class Standstill {
  private waiting: Set<() => void> | null = null;

  get isOn(): boolean {
    return this.waiting !== null;
  }

  begin(): void {
    this.waiting ??= new Set();
  }

  end(): void {
    const { waiting } = this;
    this.waiting = null;
    for (const tell of waiting ?? []) tell();
  }

  tell(onChange: () => void): void {
    if (this.waiting) this.waiting.add(onChange);
    else onChange();
  }
}

export const StandstillContext = createContext(new Standstill());
