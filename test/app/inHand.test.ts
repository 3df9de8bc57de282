/*
 * Locks the program while something is under way and checks that it goes on after the PIN: a
 * story's time, a cursor, the steps to take back, a drag, a toast. Each test opens a page of its
 * own into the shared variable, and the hook after it closes the context. lock and unlock wait for
 * the PIN heading to come and go, so that keys typed afterwards arrive where they are meant to;
 * leave does both with a pause between.
 */
import type { Page } from "playwright-core";
import { afterEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { afterReading } from "../support/afterReading.ts";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { Pointer } from "../support/Pointer.ts";

declare const program: Program;

const pin = "1234";

let page: Page;

afterEach(() => page.context().close());

/**
 * Setting a PIN doesn't lock yet; the tests call lock when they want it.
 */
async function open(): Promise<void> {
  page = await openProgram({ simulator: { answers: {} } }, { viewport: { width: 1280, height: 800 } });
  await page.evaluate((pin) => program.models!.appLock.setPin(pin), pin);
}

const pad = () => page.getByRole("heading", { name: "Enter PIN" });
const lock = async () => {
  await page.evaluate(() => program.models!.appLock.lock());
  await pad().waitFor();
};

/**
 * No Enter is needed: the fourth digit opens the program. Another way of typing can be given
 * instead.
 */
const unlock = async (type = () => page.keyboard.type(pin)) => {
  await type();
  await pad().waitFor({ state: "detached" });
};

/** Locks the program for so long. */
async function leave(ms = 200, type?: () => Promise<void>): Promise<void> {
  await lock();
  await page.waitForTimeout(ms);
  await unlock(type);
}

it("goes on with a photo story from where it was, however long the lock was there", async () => {
  await open();
  await page.locator("nav button", { hasText: "Moments" }).click();
  await page.getByRole("button", { name: "Stories" }).first().click();
  const story = page.getByRole("region", { name: "Stories" });
  const caption = story.getByText("Low tide");
  // The animation looked up next must have exactly Animation as its constructor, which leaves out
  // CSS transitions and CSS animations, whose classes extend it. The handle keeps pointing to that
  // one object through the locks.
  await caption.waitFor();
  // The caption may be there before the picture, with which the time begins.
  const time = await page.waitForFunction(
    (view) => view!.getAnimations({ subtree: true }).find((one) => one.constructor === Animation)!,
    await story.elementHandle(),
  );
  /** Milliseconds of its five seconds. */
  const shown = () => time.evaluate(({ currentTime }) => Number(currentTime));
  const goAt = (rate: number) => time.evaluate((one, rate) => one.updatePlaybackRate(rate), rate);
  // From more than a second on, a story that began anew after the lock would show a smaller time.
  await expect.poll(shown).toBeGreaterThan(1000);
  // Or it would end while a busy machine takes the PIN.
  await goAt(0.05);
  // At a rate of 0.05, a story that ran on would gain 10 ms in 200 and 250 ms in 5000. toBeCloseTo
  // with -1 allows less than 5, so both would be noticed.
  for (const ms of [200, 5000]) {
    await lock();
    const before = await shown();
    await page.waitForTimeout(ms);
    // It stops with the next frame, and would go on by 10 at least.
    expect(await shown()).toBeCloseTo(before, -1);
    await unlock();
    expect(await caption.isVisible()).toBe(true);
    expect(await shown()).toBeGreaterThanOrEqual(before);
  }
  await goAt(1);
  await caption.waitFor({ state: "detached" });
});

it("keeps a story for whoever is answering it, although their window loses the keyboard", async () => {
  await open();
  await page.locator("nav button", { hasText: "Moments" }).click();
  await page.getByRole("button", { name: "Stories" }).first().click();
  const story = page.getByRole("region", { name: "Stories" });
  await story.getByText("Low tide").waitFor();
  const field = story.getByRole("textbox");
  await field.fill("How far");
  // As the browser tells it: the field stays the active element.
  await field.dispatchEvent("focusout", { bubbles: true });
  // Longer than the five seconds of a story, so it would be over if it didn't wait for the answer.
  await page.waitForTimeout(6000);
  expect(await field.inputValue()).toBe("How far");
  await field.press("Enter");
  await expect.poll(() => field.inputValue()).toBe("");
  // What was sent can't be taken back into the field.
  await field.press("Control+Z");
  expect(await field.inputValue()).toBe("");
});

it("leaves the cursor of each field where it was, and what was typed there can be taken back", async () => {
  await open();
  const content = { heading: "What to eat", entries: ["Soup", "Bread"] };
  const pages = [
    ["pollComposer", "What to eat"],
    ["checklistComposer", "Bread"],
    ["editField", "Likes soup"],
  ] as const;
  for (const [name, text] of pages) {
    await page.evaluate(
      ([name, text, content]) => {
        // Built in the page, since functions can't be passed to evaluate.
        const form = { content, keep: () => {} };
        if (name === "editField") program.open(name, { title: "Bio", text });
        else program.open(name, { form, onSubmit: async () => true });
      },
      [name, text, content] as const,
    );
    // Looked up anew at each use, so after the lock it finds the field only if that has the
    // keyboard again.
    const field = page.locator(":is(input, textarea):focus");
    const value = () => field.inputValue();
    await expect.poll(value).toBe(text);
    // Until the page has come in.
    await field.hover();
    await page.keyboard.type(" today");
    await page.waitForTimeout(600);
    // Six steps go back over " today". Typing " hot" there gives "Bread hot today" for the
    // checklist, and then the t of "hot" is selected.
    for (let steps = 0; steps < 6; steps++) await page.keyboard.press("ArrowLeft");
    await page.keyboard.type(" hot");
    await page.keyboard.press("Shift+ArrowLeft");
    await leave();
    // Typed over the selected t, this gives "hot!". Had the lock lost the selection, it would be
    // "hott!" or "hot!t", depending on the cursor.
    await page.keyboard.type("t!");
    await expect.poll(value).toBe(`${text} hot! today`);
    const steps = [];
    // Surplus presses must change nothing, so the last value is the text from before the typing.
    for (let presses = 0; presses < 5; presses++) {
      await page.keyboard.press("Control+Z");
      steps.push(await value());
    }
    expect(steps).toContain(`${text} today`);
    expect(steps.at(-1)).toBe(text);
    for (let presses = 0; presses < 5; presses++) await page.keyboard.press("Control+Shift+Z");
    expect(await value()).toBe(`${text} hot! today`);
    await page.evaluate(() => program.closePages());
  }
});

it("takes back what was typed before, while and after there was a lock", async () => {
  // Opened without a PIN, as the lock is set up and taken away here while the field holds typed
  // text.
  page = await openProgram({ simulator: { answers: {} } }, { viewport: { width: 1280, height: 800 } });
  await page.evaluate(() => program.open("editField", { title: "Bio", text: "Likes" }));
  const field = page.locator(":is(input, textarea):focus");
  const value = () => field.inputValue();
  await expect.poll(value).toBe("Likes");
  await field.hover();
  const type = async (text: string) => {
    await page.keyboard.type(text);
    await page.waitForTimeout(600);
  };
  /** Down to a text that stays. */
  const takeBack = async (last: string) => {
    const steps = [];
    for (let presses = 0; presses < 4; presses++) {
      await page.keyboard.press("Control+Z");
      steps.push(await value());
    }
    expect(steps.at(-1)).toBe(last);
    // The text may get shorter or stay, but not grow: "Likes cold soup" has 15 characters, "Likes
    // cold" 10 and "Likes" 5. map makes a second array for sort, which would otherwise reorder the
    // one it is compared with.
    expect(steps.map(({ length }) => length)).toEqual(
      steps.map(({ length }) => length).sort((a, b) => b - a),
    );
  };
  await type(" hot");
  await takeBack("Likes");
  await type(" cold");
  // " cold" was typed before there was a PIN, and must still be taken back after the lock, along
  // with " soup".
  await page.evaluate((pin) => program.models!.appLock.setPin(pin), pin);
  await type(" soup");
  await leave();
  await takeBack("Likes");
  await type(" bread");
  await page.evaluate(() => program.models!.appLock.disable());
  await type(" and tea");
  await takeBack("Likes");
});

it("takes the Enter after a PIN for a part of it, however that was typed, and the next one for a real one", async () => {
  await open();
  await page.getByRole("option").filter({ hasText: "Karin Lindqvist" }).first().click();
  const field = page.getByRole("textbox", { name: "Message" });
  await field.click();
  const ways: (() => Promise<void>)[] = [
    () => page.keyboard.type(pin),
    async () => {
      for (const digit of pin) await page.getByRole("button", { name: digit, exact: true }).click();
    },
    async () => {
      await page.keyboard.type(pin.slice(0, -1));
      // The last digit is pressed and held: the second down without an up is a repeat, which may
      // come when the PIN is already complete.
      await page.keyboard.down(pin.at(-1)!);
      await page.keyboard.down(pin.at(-1)!);
    },
  ];
  for (const [number, type] of ways.entries()) {
    const text = `Half a sentence ${number}`;
    await page.keyboard.type(text);
    await leave(0, type);
    await getsKeyboard(field);
    // This Enter comes right after the PIN and must send nothing. The text must also stay free of
    // a new line and of the digit that may still be held.
    await page.keyboard.down("Enter");
    // It is held.
    await page.keyboard.down("Enter");
    await page.keyboard.up("Enter");
    await page.keyboard.up(pin.at(-1)!);
    expect(await field.innerText()).toBe(text);
    await afterReading(page);
    await page.keyboard.press("Enter");
    await expect.poll(async () => (await field.innerText()).trim()).toBe("");
    await page.getByRole("article").filter({ hasText: text }).waitFor();
  }
  // With the Enter that opened the program, all of the PIN is over.
  await page.keyboard.type("Another");
  await leave(0, async () => {
    // Four wrong digits, then the right ones. The Enter that follows belongs to the PIN, so the
    // next one has to send.
    await page.keyboard.type(`1243${pin}`);
    await page.keyboard.press("Enter");
  });
  await getsKeyboard(field);
  await afterReading(page);
  await page.keyboard.press("Enter");
  await page.getByRole("article").filter({ hasText: "Another" }).waitFor();
});

it("has the PIN typed in a field, which tells screen readers no more than the number of its digits", async () => {
  await open();
  await lock();
  const field = page.getByRole("textbox", { name: "Enter PIN" });
  await getsKeyboard(field);
  // Three of four digits, so the pad stays open. The field's value has a dot for each and none of
  // the digits themselves.
  await page.keyboard.type("567");
  expect(await field.getAttribute("type")).toBe("password");
  await expect.poll(() => field.inputValue()).toBe("•••");
});

it("puts back what was half pulled away, and doesn't keep what was thrown away", async () => {
  await open();
  await page.getByRole("option").filter({ hasText: "Karin Lindqvist" }).first().click();
  await page.getByRole("textbox", { name: "Message" }).fill("Later");
  await page.getByRole("button", { name: "Schedule message" }).click();
  const title = page.getByRole("heading", { name: "Pick send time" });
  // Playwright clicks once the element has stopped moving, so the box measured next is that of the
  // sheet at rest.
  await title.click();
  const sheet = (await title.boundingBox())!;
  const finger = await Pointer.press(page, "finger", { x: sheet.x, y: sheet.y }, { y: 30 });
  await finger.move({ y: 30 });
  // The lock comes with the finger still down, and the release happens while it is there.
  // Afterwards Cancel must be in reach again.
  await lock();
  await finger.release();
  await leave(0);
  await page.getByRole("button", { name: "Cancel" }).click();
  await title.waitFor({ state: "detached" });

  await page.getByText("Did you eat something warm today?").last().click({ button: "right" });
  await page.getByRole("menu").getByText("Read later", { exact: true }).click();
  await page.evaluate(() => program.open("readLaterInbox", {}));
  const card = page.getByRole("listitem").filter({ hasText: "Did you eat" });
  // Until the page has come in.
  await card.hover();
  const { x, y, width } = (await card.boundingBox())!;
  // Starts 20 pixels inside the right edge, goes a little to the left and then by half of the
  // card's width, and returns with the button still down.
  const pull = async () => {
    const mouse = await Pointer.press(page, "mouse", { x: x + width - 20, y: y + 20 });
    await mouse.move({ x: -20 });
    await mouse.move({ x: -width / 2 });
    return mouse;
  };
  // Locked in the middle of the pull, the card must be back within 5 pixels of its place.
  const held = await pull();
  await lock();
  await held.release();
  await leave(0);
  // Its page may still have come in by a hair as that was measured.
  expect((await card.getByRole("button").boundingBox())!.x).toBeCloseTo(x, -1);
  const thrown = await pull();
  // Released before the lock, this pull counts: the card must be gone afterwards, not put back.
  await thrown.release();
  await leave(0);
  await card.waitFor({ state: "detached" });
});

it("tells what it told just before the lock until there was time to read it", async () => {
  await open();
  await page.getByRole("option").filter({ hasText: "Karin Lindqvist" }).first().click();
  await page.locator("[data-bubble-row]").getByText("Did you eat something warm").click({ button: "right" });
  await page.getByRole("menu").getByText("Read later", { exact: true }).click();
  const toast = page.getByText("Saved to Read later");
  await toast.waitFor();
  // The toast has to outlast four seconds of lock, and then still go by itself.
  await leave(4000);
  expect(await toast.isVisible()).toBe(true);
  await toast.waitFor({ state: "detached" });
});
