/**
 * What is taken out of the page for a while has no size there, and the browser says so. Whoever follows it keeps the one it
 * had: in libraries, too.
 */
export function ignoreLostSizes(): void {
  window.ResizeObserver = class extends ResizeObserver {
    constructor(tell: ResizeObserverCallback) {
      super((entries, observer) => {
        const present = entries.filter(({ target }) => target.isConnected);
        if (present.length > 0) tell(present, observer);
      });
    }
  };
}
