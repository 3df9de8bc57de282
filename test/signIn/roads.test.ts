/*
 * Walks through the ways into and out of an account as a person would, in a real browser page. One
 * page is shared, and open starts the program afresh in it at the head of nearly every test, so
 * they don't depend on each other; the last one opens a program of its own. Small helpers press,
 * fill and read by the names that a screen reader would hear, while page.evaluate reaches into the
 * running models where the screen can't show or cause something.
 */
import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";
import { scanCode } from "../support/scanCode.ts";
import type { HoldCode, Program, ProgramOptions, StartProgram } from "./programPage.tsx";

/**
 * These exist in the page and not here, so they may be used only inside functions that are handed
 * to the page.
 */
declare const program: Program;
declare const startProgram: StartProgram;
declare const holdCode: HoldCode;

let page: Page;

beforeAll(async () => {
  page = await openPage({ viewport: { width: 360, height: 800 }, locale: "en" });
  await page.goto(pageAddress("test/signIn/program.html"));
});

/**
 * The program can't be carried out of the page, hence the void. Options come after the defaults,
 * so passing start as undefined removes "phone" and leaves the start to the simulator; the tests
 * that do so expect to be signed in.
 */
const open = (options: ProgramOptions = {}) =>
  page.evaluate(async (all) => void (await startProgram(all)), {
    start: "phone",
    chats: 0,
    ...options,
  } as const);

/**
 * Exact names matter, as "Get code" would otherwise match longer names that contain it.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
const tap = (name: string) => button(name).click();
const fill = (name: string, text: string) => page.getByRole("textbox", { name, exact: true }).fill(text);
const reads = (text: string) => page.getByText(text).first().waitFor();
const isSignedIn = () => page.waitForFunction(() => program.models.auth.step.kind === "ready");

async function askForCode(phone: string): Promise<void> {
  await fill("Phone number with country code", phone);
  await tap("Get code");
}

// The code with a space in it must count as complete too. Nothing is pressed after the code, so
// signing in shows that the last digit was enough.
it.each([
  ["12025550100", "Enter the code sent to your other Telegram devices.", "12345"],
  ["12025550101", "Enter the SMS code sent to +1 202 555 0101.", "12 345"],
  ["12025550102", "Enter the code from the phone call to +1 202 555 0102.", "12345"],
  ["12025550104", "Enter the last 5 digits of the missed call from +1202555.", "12345"],
  ["12025550105", "Enter the code from Fragment.", "12345"],
  ["12025550131", "Enter the code sent to your email.", "123456"],
])("%s gets in as soon as its code is complete", async (phone, prompt, code) => {
  await open();
  await askForCode(phone);
  await reads(prompt);
  await fill("Verification code", code);
  await isSignedIn();
});

it("takes a phone number and a password with the Enter key, and leads the keyboard to the chats", async () => {
  await open({ chats: 5 });
  await fill("Phone number with country code", "12025550110");
  await page.keyboard.press("Enter");
  // No Enter after this one: the code goes off by itself, and only the number and the password
  // need the key.
  await fill("Verification code", "12345");
  await fill("Two-step verification password", "lighthouse");
  await page.keyboard.press("Enter");
  // Focus must land in the list of chats without a click, so that the arrow keys work there at
  // once.
  await page.locator("[role=listbox]:focus").waitFor();
});

// Here the length of the code doesn't tell when it is complete, and one of them is a phrase, so
// the button has to send it.
it.each([
  ["12025550103", "Enter the code from the incoming call matching +1 202 55*.", "12345"],
  ["12025550107", "Enter the SMS code sent to +1 202 555 0107.", "quiet lantern harbour"],
])("%s gets in with a code of any length", async (phone, prompt, code) => {
  await open();
  await askForCode(phone);
  await reads(prompt);
  await fill("Verification code", code);
  await tap("Log In");
  await isSignedIn();
});

it("the keyboard is where one types next, in any digits", async () => {
  await open();
  await tap("Select country or region");
  await getsKeyboard(page.getByRole("textbox", { name: "Search country" }));
  // The country is searched by its own name for itself, though the page is in English.
  await page.keyboard.type("한국");
  await page.keyboard.press("ArrowDown");
  // Waits for the mark on the right row, or Enter could choose before the search has caught up.
  await page.locator("[data-active]").filter({ hasText: "South Korea" }).waitFor();
  await page.keyboard.press("Enter");
  const field = page.getByRole("textbox", { name: "Phone number" });
  await getsKeyboard(field);
  // Arabic-Indic digits for 1012345678. The field has to turn them into 0 to 9 and group them
  // after the +82 that the chosen country put there.
  await page.keyboard.type("١٠١٢٣٤٥٦٧٨");
  await expect.poll(() => field.inputValue()).toBe("+82 10 1234 5678");
});

it("a wrong code can be corrected, and a wrong password too", async () => {
  // The delay leaves the steps between question and answer on the screen for a while, as a real
  // network would.
  await open({ latency: 50 });
  await askForCode("12025550110");
  await fill("Verification code", "12344");
  await reads("Incorrect verification code");
  // The right one takes its place, without a key before it.
  await page.keyboard.type("12345");
  // Whoever doesn't see the next step hears what it wants.
  await page.locator("[aria-live]").getByText("Password hint: It shows ships the way").waitFor();
  await fill("Two-step verification password", "lamp");
  await tap("Verify");
  await reads("Incorrect password");
  await fill("Two-step verification password", "lighthouse");
  await tap("Verify");
  await isSignedIn();
});

// With half a second before an answer, the ten keys are typed while the first code is still under
// way. The first five, 12344, are sent as soon as they are complete, and the next five, 12345,
// must replace them and not be lost or added on.
it("a code can be put right before the wrong one was answered", async () => {
  await open({ latency: 500 });
  await askForCode("12025550110");
  // keyboard.type goes to whatever has the focus, so the field must be there first.
  await page.getByRole("textbox", { name: "Verification code" }).waitFor();
  await page.keyboard.type("1234412345");
  await reads("Password hint: It shows ships the way");
});

it("a new account gives its name", async () => {
  await open();
  await askForCode("12025550120");
  await fill("Verification code", "12345");
  await fill("First name", "Ida");
  await page.keyboard.press("Enter");
  // Enter on the first name leads on to the last name instead of sending the form.
  await getsKeyboard(page.getByRole("textbox", { name: "Last name" }));
  await page.keyboard.type("Berg");
  await page.keyboard.press("Enter");
  await isSignedIn();
});

it("an account without an e-mail address gives one", async () => {
  await open();
  await askForCode("12025550130");
  // The address is asked for before there is any code; the code that follows has six digits.
  await fill("Email address", "ida@example.org");
  await tap("Get code");
  await fill("Verification code", "123456");
  await isSignedIn();
});

it("a number that costs a purchase says so, and a QR code lets it in", async () => {
  // The link is confirmed only after half a second, which leaves time for the QR code to be seen
  // before the sign-in replaces it.
  await open({ confirmsLinkAfter: 500 });
  await askForCode("12025550132");
  await reads("Telegram asks for a purchase that only its official apps can make.");
  await tap("Log in with QR code");
  await page.getByRole("img", { name: "QR Code Login" }).waitFor();
  await isSignedIn();
});

it("another device reads the link off the QR code", async () => {
  await open();
  await tap("Log in with QR code");
  // Reads the drawn picture itself, so a code that looks right but can't be scanned would fail
  // here.
  const link = await scanCode(page.getByRole("img", { name: "QR Code Login" }));
  expect(await page.evaluate(() => program.models.auth.step)).toMatchObject({ link });
});

it("credentials that Telegram refuses can be replaced", async () => {
  await open();
  await askForCode("12025550142");
  await tap("Configure custom API");
  await page.getByRole("switch").click();
  await fill("api_id", "77");
  await fill("api_hash", "abc");
  await page.keyboard.press("Enter");
  // The screen alone wouldn't tell which credentials are in use, so this looks at what the library
  // was really sent. The id was typed as text and must arrive as the number 77.
  await page.waitForFunction(() =>
    program.library.sent.some(
      (request) => request["@type"] === "setTdlibParameters" && request.api_id === 77,
    ),
  );
  // New credentials begin the sign-in anew, so the phone number is asked for again.
  await askForCode("12025550101");
  await reads("Enter the SMS code");
});

it("without credentials the screen says so before anything else", async () => {
  // Zero is passed on as it is, since the default of 1 in startProgram replaces only undefined.
  await open({ apiId: 0 });
  await reads("Telegram API credentials are not configured");
  // Works without a click only if the way to the form already has the focus. The wait after it
  // makes sure that the digits land in a field.
  await page.keyboard.press("Enter");
  await page.waitForFunction(() => document.activeElement?.matches("input"));
  await page.keyboard.type("77");
  // An id without its hash isn't enough to save.
  expect(await button("Save").isDisabled()).toBe(true);
  await fill("api_hash", "abc");
  await tap("Save");
  await askForCode("12025550101");
  await reads("Enter the SMS code");
});

it("a log-out from another device leads back to the phone number, and is explained", async () => {
  await open({ start: undefined });
  await isSignedIn();
  await page.evaluate(() => {
    // The drawer is open when the session ends, so the last check can show that it doesn't stay
    // over the sign-in screen with its log-out button.
    program.models.drawer.open();
    // Sent straight through the client, past the models that handle a log-out asked for here, so
    // to them it looks like one from elsewhere.
    void program.models.client.query({ "@type": "logOut" });
  });
  await reads("The session was ended on another device or by Telegram");
  // Slot 0 is gone with its account, and the new sign-in runs in slot 1.
  expect(await page.evaluate(() => program.models.client.configuredSlots)).toEqual([1]);
  await tap("OK");
  expect(await page.getByRole("textbox").count()).toBe(1);
  expect(await button("Log out account").count()).toBe(0);
});

it("says when Telegram couldn't be told of a log-out", async () => {
  await open({ start: undefined });
  await isSignedIn();
  await page.evaluate(() => {
    const { client, accounts, auth } = program.models;
    // Bound, because the original is called below as a plain function and would lose its client.
    const queryTo = client.queryTo.bind(client);
    // The log-out alone never gets an answer; other requests go through, so the rest of the
    // program carries on. It has to be in place before logOutAccount is called.
    client.queryTo = (request, clientId) =>
      request["@type"] === "logOut" ? new Promise(() => {}) : queryTo(request, clientId);
    void accounts.logOutAccount(accounts.activeSlot, auth);
  });
  await reads("open Settings > Devices in another Telegram app");
});

it("a code held before the camera lets another device in", async () => {
  await open({ start: undefined });
  await isSignedIn();
  // Not awaited yet: the push ends with the scanner's result, and the approval has to be read off
  // the screen before that.
  const result = page.evaluate(async () => {
    const { accounts, auth } = program.models;
    accounts.addAccount(auth);
    const kind = () => auth.step.kind;
    // The added account needs a moment to reach the phone number, and a QR code can only be asked
    // for from there.
    while (kind() !== "waitPhoneNumber") await new Promise((next) => setTimeout(next, 20));
    await auth.requestQrLogin();
    holdCode("link" in auth.step ? auth.step.link : null);
    // The first account has to do the scanning, as it is the one already signed in. The second
    // goes on waiting in slot 1 with its link.
    accounts.switchTo(0, auth);
    return program.navigator.push("qrLoginScanner", {});
  });
  await reads("Login approved");
  expect(await result).toBe(true);
  // Back to the account that was let in, to see that it really arrived.
  await page.evaluate(() => program.models.accounts.switchTo(1, program.models.auth));
  await isSignedIn();
});

it("says when there is no camera", async () => {
  await open({ start: "ready" });
  await page.evaluate(() => {
    // Must come before the scanner opens, which asks for the camera.
    holdCode(null);
    void program.navigator.push("qrLoginScanner", {});
  });
  await reads("No camera available.");
});

it("who agrees to the terms goes on typing their number", async () => {
  const first = await openProgram({
    simulator: { start: "phone" },
    preferences: { "zelk.terms.accepted.v2": false },
  });
  await first.getByRole("button", { name: "Agree and continue" }).click();
  await first.locator("input:focus").waitFor();
  // Typed without a click on the field, so the number arrives only if agreeing has moved the focus
  // there.
  await first.keyboard.type("12025550100");
  await first.getByRole("button", { name: "Get code" }).click();
  await first.getByText("Enter the code sent").waitFor();
});
