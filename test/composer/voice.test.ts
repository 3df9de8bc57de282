import type { Page } from "playwright-core";
import { afterEach, beforeAll, beforeEach, describe, expect, it } from "vitest";
import type { Handles } from "../chat/screenPage.tsx";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";

declare const handles: Handles;
/** Every microphone that was opened; `delay` is how long that takes. */
declare const microphones: {
  readonly tracks: MediaStreamTrack[];
  delay: number;
  asked: number;
  isFailing: boolean;
};

let page: Page;

const button = (name: string) => page.getByRole("button", { name, exact: true });
const holdButton = () => button("Hold to talk");
const sentVoices = () =>
  page.evaluate(() =>
    handles.library.sent.flatMap(({ "@type": type, input_message_content: content }) =>
      type === "sendMessage" && content ? [content as Record<string, string | number>] : [],
    ),
  );

beforeAll(async () => {
  page = await openPage({ viewport: { width: 390, height: 800 } });
  await page.addInitScript(() => {
    const opened = { tracks: [] as MediaStreamTrack[], delay: 0, asked: 0, isFailing: false };
    Object.assign(window, { microphones: opened });
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (constraints) => {
      opened.asked += 1;
      await new Promise((resolve) => setTimeout(resolve, opened.delay));
      if (opened.isFailing) throw new DOMException("Requested device not found", "NotFoundError");
      const stream = await open(constraints);
      opened.tracks.push(...stream.getTracks());
      return stream;
    };
  });
  await page.goto(pageAddress("test/chat/screen.html"));
  await page.waitForFunction(() => "handles" in window);
});

beforeEach(async () => {
  await page.evaluate(() => {
    handles.library.sent.length = 0;
    handles.open("Canal Street 14");
  });
  await button("Voice").click();
  await page.getByText("Hold to talk").waitFor();
});

afterEach(() => page.evaluate(() => handles.close()));

async function hold(): Promise<{ x: number; y: number }> {
  const box = (await holdButton().boundingBox())!;
  const at = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await page.mouse.move(at.x, at.y);
  await page.mouse.down();
  return at;
}

const isRecording = () => page.getByText("Release to send, slide up to cancel").waitFor();
/** Notes in the chat say how long they are, too. */
const hasRecordedASecond = () => page.locator("[data-recording]", { hasText: "0:01" }).waitFor();
const isLive = () => page.evaluate(() => microphones.tracks.some(({ readyState }) => readyState === "live"));

it("sends what was said while the button was held, as Telegram's programs expect it", async () => {
  await hold();
  await isRecording();
  await hasRecordedASecond();
  await page.mouse.up();
  await expect.poll(sentVoices).toHaveLength(1);
  const [note] = await sentVoices();
  expect(note).toMatchObject({
    "@type": "inputMessageVoiceNote",
    waveform: expect.stringMatching(/^.{84}$/),
  });
  const file = await page.evaluate(async (voice) => {
    const bytes = await handles.fileOf((voice as unknown as { path: string }).path);
    const text = new TextDecoder("latin1").decode(bytes);
    const heard = await new AudioContext().decodeAudioData(bytes.slice().buffer);
    const loudest = Math.max(...heard.getChannelData(0));
    // The count of channels comes after the name and the version.
    const channels = bytes[text.indexOf("OpusHead") + 9];
    return { container: text.slice(0, 4), channels, duration: heard.duration, loudest };
  }, note!.voice_note);
  expect(file).toMatchObject({ container: "OggS", channels: 1 });
  expect(file.loudest).toBeGreaterThan(0.01);
  expect(Math.abs(file.duration - Number(note!.duration))).toBeLessThan(0.7);
  expect(await isLive()).toBe(false);
  expect(await holdButton().count()).toBe(0);
});

const kept = () => page.getByRole("group", { name: "Unsent voice message" });

describe("lets go of the microphone and sends nothing", () => {
  it("when the finger slid up, and forgets what was said", async () => {
    const { x, y } = await hold();
    await hasRecordedASecond();
    await page.mouse.move(x, y - 75);
    await page.getByText("Release to cancel").waitFor();
    await page.mouse.up();
    await expect.poll(isLive).toBe(false);
    await page.waitForTimeout(300);
    expect(await sentVoices()).toEqual([]);
    expect(await kept().count()).toBe(0);
  });

  const interruptions: Record<string, () => Promise<unknown>> = {
    "when the panel is closed": () => page.keyboard.press("Escape"),
    "when the chat is left": () => page.evaluate(() => handles.close()),
    "when the system takes the pointer away": () =>
      holdButton().dispatchEvent("pointercancel", { pointerId: 1 }),
    "when the window is hidden": () =>
      page.evaluate(() => {
        Object.defineProperty(document, "visibilityState", { value: "hidden", configurable: true });
        document.dispatchEvent(new Event("visibilitychange"));
        Reflect.deleteProperty(document, "visibilityState");
      }),
    "when a call or a dialog covers it": () =>
      page.evaluate(() => document.getElementById("root")!.toggleAttribute("inert", true)),
    "when the microphone is gone": () =>
      page.evaluate(() => {
        const track = microphones.tracks.at(-1)!;
        track.stop();
        track.dispatchEvent(new Event("ended"));
      }),
    "when the program loses its library": () => page.evaluate(() => handles.finishWork()),
  };
  it.each(Object.keys(interruptions))("%s, and keeps what was said", async (name) => {
    await hold();
    await hasRecordedASecond();
    await interruptions[name]!();
    await expect.poll(isLive).toBe(false);
    await page.mouse.up();
    await page.evaluate(() => {
      document.querySelector("[inert]")?.removeAttribute("inert");
      handles.close();
      handles.open("Canal Street 14");
    });
    await kept().waitFor();
    expect(await sentVoices()).toEqual([]);
    await kept().getByRole("button", { name: "Discard" }).click();
    await button("Discard").last().click();
    await expect.poll(() => kept().count()).toBe(0);
  });

  it("when the button was released before the microphone was there", async () => {
    await page.evaluate(() => {
      microphones.delay = 400;
      microphones.asked = 0;
      microphones.tracks.length = 0;
    });
    await hold();
    await page.waitForFunction(() => microphones.asked === 1);
    await page.mouse.up();
    const states = () => page.evaluate(() => microphones.tracks.map(({ readyState }) => readyState));
    await expect.poll(states).toEqual(["ended"]);
    await page.waitForTimeout(300);
    expect(await sentVoices()).toEqual([]);
    await page.evaluate(() => {
      microphones.delay = 0;
    });
  });
});

it("is held with the space bar too, and clicked by those who can't hold", async () => {
  await holdButton().focus();
  await page.keyboard.down("Space");
  await hasRecordedASecond();
  await page.keyboard.up("Space");
  await expect.poll(sentVoices).toHaveLength(1);

  await button("Voice").click();
  const click = () => holdButton().evaluate((element) => (element as HTMLElement).click());
  await page.getByText("Hold to talk").waitFor();
  await click();
  await hasRecordedASecond();
  await click();
  await expect.poll(sentVoices).toHaveLength(2);
  expect(await isLive()).toBe(false);
});

it("says above the button that there is no microphone, and tries again with the next press", async () => {
  const problem = () => page.getByText("The microphone can’t be used").count();
  const setFailure = (isFailing: boolean) =>
    page.evaluate((failing) => {
      microphones.isFailing = failing;
    }, isFailing);
  await setFailure(true);
  await hold();
  await expect.poll(problem).toBe(1);
  await page.mouse.up();
  await setFailure(false);
  await hold();
  await isRecording();
  expect(await problem()).toBe(0);
  await page.mouse.up();
});
