/*
 * Checks how AppIconController settles on an icon at the start and how it recovers from a refused
 * switch. A test platform answers the channel's methods from a plain object, and real snapshot
 * preferences show what is stored afterwards.
 */
import { expect, it, test } from "vitest";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { AppIconController } from "./AppIconController.ts";

function start(stored: string, answers: Record<string, unknown>) {
  const preferences = new SnapshotPreferences({ selected_app_icon: stored });
  const { channels } = createTestPlatform({
    invoke: (_channel, method) => {
      // An Error among the answers plays a failing native call; anything else is returned as it
      // is.
      if (answers[method] instanceof Error) throw answers[method];
      return answers[method];
    },
  });
  return { preferences, icons: new AppIconController(preferences, channels["zelk/app_icon"]) };
}

// In order: an unknown key falls back to the default and is overwritten in storage, the icon
// actually shown beats the stored one, and a failed call leaves the stored choice alone.
test.each([
  ["unknown", { isSupported: true, currentIcon: "" }, "default", "default", true],
  ["pixel", { isSupported: false, currentIcon: "blue" }, "blue", "blue", false],
  ["pixel", { isSupported: new Error("no channel") }, "pixel", "pixel", false],
])("begins with %j stored and %o shown", async (stored, answers, selected, kept, isSupported) => {
  const { icons, preferences } = start(stored, answers);
  await icons.initialize();
  expect([icons.selected.key, icons.supported]).toEqual([selected, isSupported]);
  expect(preferences.get("selected_app_icon")).toBe(kept);
});

it("goes back when the icon can't be switched", async () => {
  const answers: Record<string, unknown> = { setIcon: new Error("refused") };
  const { icons } = start("default", answers);
  expect([await icons.selectByKey("blue"), icons.selected.key, icons.busy]).toEqual([
    false,
    "default",
    false,
  ]);
  // The channel looks its answers up at each call, so changing this object lets the same
  // controller succeed on the second try.
  answers.setIcon = null;
  expect([await icons.selectByKey("blue"), icons.selected.key]).toEqual([true, "blue"]);
});
