import { setMaxListeners } from "node:events";
import { vi } from "vitest";

/** What a page of the program finds around it. Its browser's storage outlives it. */
export class PageBrowser {
  private readonly events = new EventTarget();
  private hasEnded = false;

  constructor(stored: Map<string, string>) {
    const { events } = this;
    // Each chat's text wants to hear of the page's end.
    setMaxListeners(0, events);
    vi.stubGlobal("addEventListener", events.addEventListener.bind(events));
    vi.stubGlobal("removeEventListener", events.removeEventListener.bind(events));
    vi.stubGlobal("navigator", { language: "en-US" });
    vi.stubGlobal("location", { pathname: "/program/" });
    vi.stubGlobal("localStorage", {
      getItem: (key: string) => stored.get(key) ?? null,
      // A page that is gone can't go on writing.
      setItem: (key: string, text: string) => void (this.hasEnded || stored.set(key, text)),
      removeItem: (key: string) => void (this.hasEnded || stored.delete(key)),
    });
  }

  /** The page hears that it ends. */
  hide(): void {
    this.events.dispatchEvent(new Event("pagehide"));
  }

  end(): void {
    this.hasEnded = true;
    vi.unstubAllGlobals();
  }
}
