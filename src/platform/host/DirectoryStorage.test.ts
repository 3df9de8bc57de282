/*
 * Runs the storage through visits of one tab to several data directories, with both browser
 * storages and the page's address replaced by stubs. The maps behind the stubs outlive each change
 * of address, so a later visit can find what an earlier one wrote.
 */
import { afterEach, expect, test, vi } from "vitest";
import { DirectoryStorage } from "./DirectoryStorage.ts";

afterEach(() => void vi.unstubAllGlobals());

/** A browser whose tab shows programs with different data directories, one after the other. */
function openBrowser() {
  const stored = { localStorage: new Map<string, string>(), sessionStorage: new Map<string, string>() };
  for (const [name, values] of Object.entries(stored))
    vi.stubGlobal(name, {
      // A missing key gives null, as in a real `Storage`; `get` relies on that.
      getItem: (key: string) => values.get(key) ?? null,
      setItem: (key: string, value: string) => void values.set(key, value),
      removeItem: (key: string) => void values.delete(key),
    });
  return {
    ...stored,
    // The closing slash matters: `/secret/home/` splits into "", "secret", "home" and "", and the
    // directory is the last but one.
    show: (directory: string) => vi.stubGlobal("location", { pathname: `/secret/${directory}/` }),
  };
}

test("a demo leaves nothing in the browser for others, and finds nothing of theirs", () => {
  const { localStorage, show } = openBrowser();
  const { lasting, ofTab } = DirectoryStorage;
  // Each visit reads before it writes, so what it finds can come from earlier visits alone.
  const seen = ["home", "demo-1", "demo-2", "home"].map((directory) => {
    show(directory);
    const found = [lasting.get("words"), ofTab.get("words")];
    lasting.set("words", directory);
    ofTab.set("words", directory);
    return found;
  });
  expect(seen).toEqual([
    [null, null],
    [null, null],
    [null, null],
    ["home", "home"],
  ]);
  // The demos' lasting values went to `sessionStorage`; the quotes are there because values are
  // kept as JSON.
  expect([...localStorage.values()]).toEqual(['"home"']);
});
