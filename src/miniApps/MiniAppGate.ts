import { type Disposable, DisposableStore } from "../base/Disposable.ts";
import { giveFocusTo } from "../components/overlay/focus.ts";

const checkMs = 50;
/** An order may take a while on its way through the shop. The browser itself remembers a tap for five seconds. */
const lentMs = 30_000;

/**
 * Stands between a mini app and the user. While anything lies over it (a page, a dialog, the PIN pad, a call), it gets
 * neither keyboard nor full screen; while it is on top, each tap in it allows it one thing.
 */
export class MiniAppGate implements Disposable {
  private readonly store = new DisposableStore();
  private wasCovered = false;
  /** When a tap on one of its buttons outside of the frame is forgotten. */
  private lentUntil = 0;
  /** Where in the program the keyboard was last. */
  private typing: Element | null = null;

  /** A frame can take the keyboard at any time, and do it again when it is taken back: such a mini app has to end. */
  constructor(
    private readonly frame: HTMLElement,
    private readonly onIntrusion: () => void,
  ) {
    useUpTaps();
    const covers = new MutationObserver(() => this.follow());
    covers.observe(document, { subtree: true, attributeFilter: ["inert"] });
    this.store.addCallback(() => covers.disconnect());
    const ignoreTap = () => this.isCovered || useUpTaps();
    for (const event of ["pointerdown", "pointerup", "keydown"]) this.listen(window, event, ignoreTap);
    this.listen(document, "fullscreenchange", () => this.isCovered && leaveFullScreen());
    this.listen(document, "focusin", ({ target }) => {
      if (target !== this.frame) this.typing = target as Element;
    });
    this.listen(window, "blur", () => this.guardKeyboard());
    // A window in the background hears nothing when its frame takes the keyboard for later.
    const timer = setInterval(() => this.guardKeyboard(), checkMs);
    this.store.addCallback(() => clearInterval(timer));
  }

  /** Whatever covers something makes it inert. */
  get isCovered(): boolean {
    return this.frame.closest("[inert]") !== null;
  }

  /** Whether the user has just tapped in the mini app; true once for each tap. */
  takeTap(): boolean {
    if (this.isCovered) return false;
    const isLent = performance.now() < this.lentUntil;
    this.lentUntil = 0;
    return useUpTaps() || isLent;
  }

  /** The user has tapped one of its buttons that the program draws. */
  lendTap(): void {
    this.lentUntil = performance.now() + lentMs;
  }

  dispose(): void {
    this.store.dispose();
  }

  private follow(): void {
    const { isCovered } = this;
    if (isCovered === this.wasCovered) return;
    this.wasCovered = isCovered;
    this.lentUntil = 0;
    useUpTaps();
    if (!isCovered) return;
    leaveFullScreen();
    this.frame.blur();
  }

  private guardKeyboard(): void {
    // Somebody may have moved it to below a cover, which no observer tells.
    this.follow();
    if (!this.wasCovered || document.activeElement !== this.frame) return;
    this.onIntrusion();
    giveFocusTo(this.typing ? [this.typing] : []);
  }

  private listen(target: EventTarget, event: string, run: (event: Event) => void): void {
    target.addEventListener(event, run, true);
    this.store.addCallback(() => target.removeEventListener(event, run, true));
  }
}

const leaveFullScreen = () => void document.exitFullscreen().catch(() => {});

/**
 * The browser tells the program of a tap in a frame only by allowing it what needs one. Handing that on uses it up, for
 * all frames; nobody receives it. False when there was no tap.
 */
function useUpTaps(): boolean {
  if (!navigator.userActivation.isActive) return false;
  const options = { targetOrigin: location.origin, delegate: "payment" };
  window.postMessage(null, options);
  return true;
}
