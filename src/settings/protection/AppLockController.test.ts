/*
 * Checks the app lock through its public methods, with preferences held in memory. The tests cover
 * starting from stored values, the decoy PIN and its limits, the pauses after wrong tries, and
 * what is left if the program ends in the middle of a change. New controllers over the same
 * preferences play the part of a restart, so what they know of the PIN comes from what was stored.
 */
import { expect, it, onTestFinished, test, vi } from "vitest";
import type { PreferenceChanges, PreferenceValue } from "../../../protocol/HostServices.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { AppLockController } from "./AppLockController.ts";

const sha1234 = "03ac674216f3e15c761ee1a5e255f067953623c8b388b4459e13f978d7c846f4";

function lockOver(stored: Readonly<Record<string, PreferenceValue>> = {}) {
  const preferences = new SnapshotPreferences(stored);
  const lock = new AppLockController(preferences);
  return { lock, preferences };
}

/**
 * Picks the three flags that together make up the lock's state, so that one comparison also
 * catches a flag that changed unexpectedly.
 */
const stateOf = ({ enabled, locked, decoyMode }: AppLockController) => ({ enabled, locked, decoyMode });
const locked = { enabled: true, locked: true, decoyMode: false };
const unlocked = { enabled: true, locked: false, decoyMode: false };

it("starts locked, also with a PIN that an older version stored", () => {
  const { lock, preferences } = lockOver({
    "tovrel.appLock.enabled": true,
    "tovrel.appLock.pinHash": sha1234,
  });
  expect(stateOf(lock)).toEqual(locked);
  // The hash stored under the former key has to be found under the present one as soon as the
  // controller exists, before a PIN is typed.
  expect(preferences.get("zelk.appLock.pinHash")).toBe(sha1234);
  expect([lock.verifyPin("123"), lock.verifyPin("1235"), lock.verifyPin("1234")]).toEqual([
    false,
    false,
    true,
  ]);
  expect(stateOf(lock)).toEqual(unlocked);
});

it("is off when there is no PIN to open it with", () => {
  expect(lockOver({ "zelk.appLock.enabled": true }).lock.enabled).toBe(false);
});

it("opens a decoy that can't change the lock and ends only with the real PIN", async () => {
  const { lock, preferences } = lockOver();
  await lock.setPin("1234");
  // A decoy equal to the PIN is refused, as one entry couldn't then tell which of the two was
  // meant.
  expect([await lock.setDecoyPin("1234"), await lock.setDecoyPin("9999")]).toEqual([false, true]);
  let changes = 0;
  lock.addListener(() => {
    changes += 1;
  });
  // Going to the background brings several events in a row. The first one locks, and the others
  // must not tell the listeners again, hence one change in all.
  lock.onLifecycle("hidden");
  lock.onLifecycle("inactive");
  lock.onLifecycle("paused");
  expect([stateOf(lock), changes]).toEqual([locked, 1]);

  lock.verifyPin("9999");
  // Both calls are made in decoy mode and must do nothing. That the PIN wasn't replaced shows
  // further down, where "1234" still opens the lock for real.
  await lock.disable();
  await lock.setPin("5555");
  expect([await lock.setDecoyPin(null), stateOf(lock)]).toEqual([false, { ...unlocked, decoyMode: true }]);
  lock.lock();
  lock.verifyPin("1234");
  expect(stateOf(lock)).toEqual(unlocked);

  // Here the new PIN equals the decoy "9999" set above. The PIN wins, and the decoy is removed
  // from the stored values as well.
  await lock.setPin("9999");
  expect([lock.hasDecoyPin, preferences.containsKey("zelk.appLock.decoyPinHash")]).toEqual([false, false]);
});

// In the refused pairs one PIN is equal to the other or contained in it: at the start as in "1234"
// and "123456", at the end as "3456" in "123456", or in the middle as "2345" in "12345678". "1235"
// isn't contained in "123456" and is accepted, so a different length alone is no hindrance.
it.each([
  ["1234", "1234", false],
  ["1234", "123456", false],
  ["123456", "1234", false],
  ["1234", "1243", true],
  ["123456", "1235", true],
  ["123456", "3456", false],
  ["2345", "12345678", false],
])(
  "with the PIN %s the decoy PIN %s can be typed, and the PIN too: %s",
  async (pin, decoyPin, isPossible) => {
    const { lock, preferences } = lockOver();
    await lock.setPin(pin);
    // A fresh controller has only the stored values, so the rule must also hold when the PIN is
    // known just from verifyPin.
    const again = new AppLockController(preferences);
    again.verifyPin(pin);
    expect(await again.setDecoyPin(decoyPin)).toBe(isPossible);

    // Now the other way round: "0000" clashes with no decoy of the table, so the decoy is accepted
    // first, and the later PIN must drop it wherever the pair is impossible.
    await lock.setPin("0000");
    await lock.setDecoyPin(decoyPin);
    await lock.setPin(pin);
    expect(lock.hasDecoyPin).toBe(isPossible);
  },
);

it("lets nobody tell by its pauses whether their PIN is the decoy", async () => {
  vi.useFakeTimers();
  // Real timers come back even if the test fails, so that later tests aren't left with a stopped
  // clock.
  onTestFinished(() => void vi.useRealTimers());
  /** What somebody sees who knows one PIN: "." is a wrong one, "+" theirs, "r" loads the program anew. */
  const pausesOf = async (decoyPin: string | null, theirs: string) => {
    const { lock: first, preferences } = lockOver();
    await first.setPin("1234");
    await first.setDecoyPin(decoyPin);
    // The first controller only stores the PINs; the tries are counted on a new one.
    let lock = new AppLockController(preferences);
    return [..."....+......r+....+.+.r..+"].map((deed) => {
      if (deed === "r") lock = new AppLockController(preferences);
      else if (deed === ".") lock.tries.fail();
      else expect(lock.verifyPin(theirs)).toBe(true);
      const pause = Math.round(lock.tries.pause / 1000);
      // Locks again, so that each entry starts from a locked state, also after a right PIN.
      lock.lock();
      // Moves the clock half a second past the pause, so that the next entry is never made during
      // it.
      vi.advanceTimersByTime(pause * 1000 + 500);
      return pause;
    });
  };
  const pauses = await pausesOf("9999", "9999");
  // Shows that the entries do lead to long pauses; two lists of zeros would be equal too and prove
  // nothing.
  expect(pauses).toContain(30);
  // The same deeds with the decoy and with a real PIN, where no decoy exists, must give the same
  // pauses at every step.
  expect(pauses).toEqual(await pausesOf(null, "1234"));
});

it("never leaves the decoy as the only way in, wherever the program ends while the PIN changes", async () => {
  const before = lockOver();
  await before.lock.setPin("1234");
  await before.lock.setDecoyPin("9999");
  const snapshot = () =>
    Object.fromEntries(before.preferences.keys().map((key) => [key, before.preferences.get(key)!]));
  // Keeps each write separate and in order, as the program could end between any two of them.
  const written: PreferenceChanges[] = [];
  const preferences = new SnapshotPreferences(snapshot(), async (changes) => void written.push(changes));
  await new AppLockController(preferences).setPin("9999");

  // Without a write, the loop below would check nothing and the test would pass.
  expect(written).not.toHaveLength(0);
  // Replays the writes one at a time over the values from before, and after each starts a
  // controller as if the program had ended there.
  for (const change of written) {
    for (const [key, value] of Object.entries(change))
      await (value === null ? before.preferences.remove(key) : before.preferences.set(key, value));
    const { lock } = lockOver(snapshot());
    // A PIN that opens only the decoy doesn't count: either the former PIN or the new one must
    // lead to the real content.
    const opens = ["1234", "9999"].some((pin) => lock.verifyPin(pin) && !lock.decoyMode);
    expect(opens).toBe(true);
  }
});

// Four digits are enough and three aren't. A space or line break isn't trimmed away but makes the
// PIN invalid, and digits of other scripts don't count as digits.
test.each([
  ["1234", true],
  ["123456789012345", true],
  ["123", false],
  [" 1234", false],
  ["1234\n", false],
  ["١٢٣٤", false],
])("%j as a PIN: %s", (text, isValid) => {
  expect(AppLockController.isValidPin(text)).toBe(isValid);
});
