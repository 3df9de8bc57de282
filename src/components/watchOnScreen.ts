import type { Disposable } from "../base/Disposable.ts";

type Listener = (isOnScreen: boolean) => void;

interface Watched {
  readonly listeners: Set<Listener>;
  isInView: boolean;
  isOnScreen: boolean;
}

/** Tells when elements can be seen: scrolled into view, with no page, dialog or lock over them. */
class OnScreenWatch {
  private readonly elements = new Map<Element, Watched>();
  private readonly views = new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) {
      const watched = this.elements.get(target);
      if (!watched) continue;
      watched.isInView = isIntersecting;
      update(target, watched);
    }
  });
  /** Whatever is covered is made inert, so that the keyboard can't reach it. */
  private readonly covers = new MutationObserver(() => {
    for (const [element, watched] of this.elements) update(element, watched);
  });

  watch(element: Element, listener: Listener): Disposable {
    if (this.elements.size === 0) {
      this.covers.observe(document, { subtree: true, attributeFilter: ["inert"] });
    }
    const known = this.elements.get(element);
    const watched = known ?? { listeners: new Set(), isInView: false, isOnScreen: false };
    // The same function may be given twice.
    const own: Listener = (isOnScreen) => listener(isOnScreen);
    watched.listeners.add(own);
    this.elements.set(element, watched);
    if (!known) this.views.observe(element);
    else if (known.isOnScreen) queueMicrotask(() => watched.listeners.has(own) && own(known.isOnScreen));
    return {
      dispose: () => {
        watched.listeners.delete(own);
        if (watched.listeners.size > 0 || this.elements.get(element) !== watched) return;
        this.elements.delete(element);
        this.views.unobserve(element);
        if (this.elements.size === 0) this.covers.disconnect();
      },
    };
  }
}

function update(element: Element, watched: Watched): void {
  const isOnScreen = watched.isInView && !element.closest("[inert]");
  if (isOnScreen === watched.isOnScreen) return;
  watched.isOnScreen = isOnScreen;
  for (const listener of [...watched.listeners]) listener(isOnScreen);
}

let watch: OnScreenWatch | undefined;

/** The first call comes soon after, once the element is seen. */
export function watchOnScreen(element: Element, listener: Listener): Disposable {
  watch ??= new OnScreenWatch();
  return watch.watch(element, listener);
}
