import type { Disposable } from "../../base/Disposable.ts";

/**
 * The browser around the page can save, print and search all that the document holds, whatever lies over it. So a layer
 * leaves the document, and comes back as it was when the result is disposed: scrolled, selected, typed.
 */
export function takeOutOfPage(layer: HTMLElement): Disposable {
  const home = layer.parentElement!;
  const places = scrolledIn(layer);
  const selected = selectionIn(layer);
  const frames = [...layer.querySelectorAll("iframe")].map((frame) => park(frame, home));
  layer.remove();
  return {
    dispose() {
      home.prepend(layer);
      for (const frame of frames) frame.dispose();
      for (const { element, left, top } of places) element.scrollTo({ left, top, behavior: "instant" });
      // What came in long ago doesn't come in again. Only the style sheets' animations begin anew.
      for (const animation of layer.getAnimations({ subtree: true })) {
        const hasEnd = animation.effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY;
        if (animation instanceof CSSAnimation && hasEnd) animation.finish();
      }
      if (selected) getSelection()?.setBaseAndExtent(...selected);
    },
  };
}

function scrolledIn(layer: HTMLElement) {
  return [...layer.querySelectorAll("*")].flatMap((element) => {
    const { scrollLeft: left, scrollTop: top } = element;
    return left || top ? { element, left, top } : [];
  });
}

function selectionIn(layer: HTMLElement): [Node, number, Node, number] | undefined {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection()!;
  if (!anchorNode || !focusNode || !layer.contains(anchorNode)) return undefined;
  return [anchorNode, anchorOffset, focusNode, focusOffset];
}

/** A page in a frame ends when it leaves the document. It waits beside the layer, as large as it was. */
function park(frame: HTMLIFrameElement, home: Element): Disposable {
  const { parentElement, nextSibling, clientWidth, clientHeight } = frame;
  const parking = document.createElement("div");
  parking.inert = true;
  parking.style.cssText = "position: absolute; visibility: hidden";
  home.append(parking);
  frame.style.cssText = `width: ${clientWidth}px; height: ${clientHeight}px; border: none; color-scheme: normal`;
  parking.moveBefore(frame, null);
  return {
    dispose() {
      frame.removeAttribute("style");
      // It may have ended meanwhile.
      if (frame.parentElement === parking) parentElement!.moveBefore(frame, nextSibling);
      parking.remove();
    },
  };
}
