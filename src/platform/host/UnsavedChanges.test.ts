import { expect, test } from "vitest";
import type { PreferenceChanges } from "../../../protocol/HostServices.ts";
import { UnsavedChanges } from "./UnsavedChanges.ts";

/** A disk and a browser that several pages see one after the other. */
function machine() {
  const disk: PreferenceChanges = { theme: "dark" };
  const kept = new Map<string, string>();
  const storage = {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => void kept.set(key, value),
    removeItem: (key: string) => void kept.delete(key),
  } as Storage;
  const page = (send: (changes: PreferenceChanges) => Promise<void>) =>
    new UnsavedChanges({ ...disk }, send, storage);
  const save = async (changes: PreferenceChanges) => void Object.assign(disk, changes);
  return { disk, kept, page, save };
}

test("what the host didn't get is handed over by the next page, unless the disk has something newer", async () => {
  const { disk, kept, page, save } = machine();
  const lost = page(() => Promise.reject(new Error("gone")));
  await expect(lost.write({ draft: "Half" })).rejects.toThrow("gone");
  // Nobody waits for this one: the host doesn't answer at all any more.
  lost.write({ draft: "Half a sentence", theme: "light" }).catch(() => {});

  disk.theme = "system";
  const next = page(save);
  const recovered = next.recover();
  expect(recovered).toEqual({ draft: "Half a sentence" });
  await next.write(recovered);
  expect(disk).toEqual({ draft: "Half a sentence", theme: "system" });
  expect(kept.size).toBe(0);
});

test("a page that ends keeps what is still on its way, and what others write in their last moment", () => {
  const { page } = machine();
  const ending = page(() => new Promise(() => {}));
  void ending.write({ draft: "One" });
  ending.leave();
  void ending.write({ theme: null });
  expect(page(async () => {}).recover()).toEqual({ draft: "One", theme: null });
});
