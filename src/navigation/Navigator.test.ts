/*
 * Checks what happens to the promises and the stack of a `Navigator` when its pages close.
 */
import { describe, expect, it } from "vitest";
import { Navigator } from "./Navigator.ts";

describe("Navigator", () => {
  it("gives a page's result to whoever opened it", async () => {
    const navigator = new Navigator();
    // Not awaited yet: the promise settles only when the page closes, while the stack has already
    // grown.
    const result = navigator.push("proxySettings", {});
    navigator.pop("chosen");
    expect(await result).toBe("chosen");
    expect(navigator.canPop).toBe(false);
  });

  it("ends every open page when it returns to the first one", async () => {
    const navigator = new Navigator();
    const results = [navigator.push("proxySettings", {}), navigator.push("proxySettings", {})];
    // Both promises must resolve, else the next line would wait forever.
    navigator.popToRoot();
    expect(await Promise.all(results)).toEqual([undefined, undefined]);
  });

  it("asks the page on top before Back closes it, and reports when nothing is left to close", () => {
    const navigator = new Navigator();
    navigator.push("proxySettings", {});
    // The handler takes care of Back once, then declines.
    let unsaved = true;
    navigator.top.backHandlers.add(() => {
      const handled = unsaved;
      unsaved = false;
      return handled;
    });
    expect([navigator.back(), navigator.canPop]).toEqual([true, true]);
    // Now the handler answers false, so the page closes.
    expect([navigator.back(), navigator.canPop]).toEqual([true, false]);
    expect(navigator.back()).toBe(false);
  });
});
