import type { webAppUrl } from "../../protocol/generated/td.ts";
import type { Disposable } from "../base/Disposable.ts";
import { MiniAppGate } from "./MiniAppGate.ts";
import { type MiniAppEvent, parseMiniAppBridgeMessage } from "./parseMiniAppBridgeMessage.ts";
import { TimeAllowance } from "./TimeAllowance.ts";

interface FrameListeners {
  /** Also for an error page: the browser doesn't tell them apart. */
  readonly onLoad: () => void;
  readonly onEvent: (event: MiniAppEvent) => void;
  /** It took the keyboard from what covers it, or keeps the program busy: nothing but its end helps. */
  readonly onHarm: () => void;
}

/**
 * It may do nothing to the window around it, and open no dialogs, windows or downloads: the browser shows them over
 * whatever covers the mini app, with questions that look like the program's own.
 */
const sandbox = "allow-scripts allow-same-origin allow-forms";

/**
 * A bot's page inside the program, and the way on which the two talk. Camera, microphone and location belong to the
 * program's own origin, so they would be handed on without a question: a mini app gets none of them.
 */
export class MiniAppFrame implements Disposable {
  private readonly element = document.createElement("iframe");
  readonly gate: MiniAppGate;
  /** Of the page that may talk; null until the first one has. */
  private origin: string | null = null;
  private readonly allowance = new TimeAllowance();

  /**
   * The heading with the given id is its name for screen readers. Without a lasting storage it finds only what mini apps
   * stored since the program's page was loaded, if they had none either.
   */
  constructor(
    holder: Element,
    address: webAppUrl,
    titleId: string,
    hasLastingStorage: boolean,
    private readonly listeners: FrameListeners,
  ) {
    const { element } = this;
    if (address.require_same_origin) this.origin = new URL(address.url).origin;
    element.setAttribute("sandbox", sandbox);
    element.toggleAttribute("credentialless", !hasLastingStorage);
    // For whichever page it shows: the element itself has no address.
    element.allow = "autoplay *; fullscreen *; clipboard-write *; encrypted-media *";
    element.setAttribute("aria-labelledby", titleId);
    holder.append(element);
    // The address says who the user is, so the document doesn't hold it. The empty page before it has been loaded by now.
    element.contentWindow!.location.replace(address.url);
    element.addEventListener("load", listeners.onLoad);
    window.addEventListener("message", this.receive);
    this.gate = new MiniAppGate(element, listeners.onHarm);
  }

  get height(): number {
    return this.element.clientHeight;
  }

  /** Does nothing as long as the mini app hasn't said anything. */
  send(eventType: string, eventData: object = {}): void {
    if (this.origin === null) return;
    this.element.contentWindow?.postMessage(JSON.stringify({ eventType, eventData }), this.origin);
  }

  dispose(): void {
    this.gate.dispose();
    window.removeEventListener("message", this.receive);
    this.element.remove();
  }

  private readonly receive = (message: MessageEvent) => {
    const { source, origin } = message;
    const { contentWindow } = this.element;
    if (!contentWindow || !isWithin(source, contentWindow)) return;
    // Frames within the mini app have nothing to say here, but they can keep the program busy as well.
    const event = this.allowance.spend(() =>
      source === contentWindow ? parseMiniAppBridgeMessage(message.data) : null,
    );
    if (this.allowance.isUsedUp) this.listeners.onHarm();
    else if (event && origin !== "null" && origin === (this.origin ?? origin)) {
      this.origin = origin;
      this.listeners.onEvent(event);
    }
  };
}

/** Also for a frame that is gone: nobody knows any more where it was. */
function isWithin(source: MessageEventSource | null, frame: Window): boolean {
  if (source === null) return true;
  let at = source as Window;
  while (at !== frame && at.parent && at.parent !== at) at = at.parent as Window;
  return at === frame;
}
