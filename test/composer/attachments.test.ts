import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import {
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedVideoPacketSource,
  Mp4OutputFormat,
  Output,
} from "mediabunny";
import type { Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { openPage } from "../support/openPage.ts";
import type { HostRun } from "../support/runHost.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

const heic = readFileSync(join(import.meta.dirname, "files/redAndBlue.heic")).toString("base64");

let host: HostRun;
let page: Page;
/** As the library was asked to send them. */
const films: string[] = [];
const files: string[] = [];

beforeAll(async () => {
  host = await runSetUpHost();
  // Oscar is far down in the list.
  page = await openPage({ viewport: { width: 1900, height: 1300 }, locale: "en" });
  page.on("websocket", (socket) =>
    socket.on("framesent", ({ payload }) => {
      films.push(...(String(payload).match(/(?<="inputMessageVideo",)"video":{[^}]*}[^}]*}/g) ?? []));
      files.push(...(String(payload).match(/(?<="inputMessageDocument",)"document":{[^}]*}[^}]*}/g) ?? []));
    }),
  );
  await page.goto(host.address);
  await page.getByRole("option", { name: /Ana Ferreira/ }).click();
  await page.locator("[contenteditable=true]").waitFor();
});

const button = (name: string) => page.getByRole("button", { name, exact: true });

/** The paths of all copies in the host. */
function copies(): string[] {
  const temporary = join(host.data, "temporary");
  const folders = readdirSync(temporary).filter((name) => name.startsWith("upload-"));
  return folders.flatMap((name) =>
    readdirSync(join(temporary, name)).map((file) => join(temporary, name, file)),
  );
}

/** As a paste or a drop of three files brings them. */
function bring(event: "paste" | "drop"): Promise<void> {
  return page.evaluate(
    async ([event, heic]) => {
      const canvas = new OffscreenCanvas(3000, 1500);
      const context = canvas.getContext("2d")!;
      context.fillStyle = "#00f";
      context.fillRect(1500, 0, 1500, 1500);
      const bytes = Uint8Array.from(atob(heic), (letter) => letter.charCodeAt(0));
      const data = new DataTransfer();
      for (const file of [
        new File(["some notes"], "odd\\name.txt"),
        new File([await canvas.convertToBlob()], "half.png"),
        new File([bytes], "phone.HEIC"),
      ])
        data.items.add(file);
      const options = { bubbles: true, cancelable: true };
      document
        .querySelector("[contenteditable=true]")!
        .dispatchEvent(
          event === "paste"
            ? new ClipboardEvent("paste", { ...options, clipboardData: data })
            : new DragEvent("drop", { ...options, dataTransfer: data }),
        );
    },
    [event, heic] as const,
  );
}

/** The size of a picture in the host, and the colours at its left and right edge. */
function look(path: string) {
  return page.evaluate(async (path) => {
    const picture = await createImageBitmap(await (await fetch(`file${path}`)).blob());
    const { width, height } = picture;
    const context = new OffscreenCanvas(width, height).getContext("2d")!;
    context.drawImage(picture, 0, 0);
    const colour = (x: number) =>
      [...context.getImageData(x, 5, 1, 1).data.slice(0, 3)].map((part) => (part > 127 ? "f" : "0")).join("");
    return `${width}x${height} ${colour(5)} ${colour(width - 5)}`;
  }, path);
}

test("what is dropped and given up again leaves no copy", async () => {
  await bring("drop");
  await button("Send 3").waitFor();
  await expect.poll(() => copies().length).toBe(3);
  await page.keyboard.press("Escape");
  await expect.poll(copies).toEqual([]);
  // The next test looks for its own.
  await button("Send 3").waitFor({ state: "detached" });
});

test("two pictures that are pasted one right after the other go out in their order", async () => {
  await page.evaluate(() => {
    const field = document.querySelector("[contenteditable=true]")!;
    for (const name of ["first.gif", "second.gif"]) {
      const clipboardData = new DataTransfer();
      clipboardData.items.add(new File(["GIF89a"], name));
      field.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
    }
  });
  await button("Send 2").waitFor();
  const names = await page
    .getByRole("button", { name: /^(first|second).gif$/ })
    .evaluateAll((all) => all.map((one) => one.getAttribute("aria-label")));
  expect(names).toEqual(["first.gif", "second.gif"]);
  await page.keyboard.press("Escape");
  await button("Send 2").waitFor({ state: "detached" });
});

test.each([
  [
    "a picture that was copied on a page",
    "https://sun.example/a.png",
    '<img src="https://sun.example/a.png">',
    true,
  ],
  ["a picture's file", "/home/ana/My pictures/image.png", "", true],
  ["words of which an office made a picture, too", "Tea", "<style>p{}</style><p>Tea</p>", false],
])("%s is pasted as what it is", async (_, plain, html, isPicture) => {
  await page.evaluate(
    ([plain, html]) => {
      const clipboardData = new DataTransfer();
      clipboardData.items.add(new File(["GIF89a"], "image.png"));
      clipboardData.setData("text/plain", plain);
      if (html) clipboardData.setData("text/html", html);
      const field = document.querySelector("[contenteditable=true]")!;
      field.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
    },
    [plain, html] as const,
  );
  const field = page.locator("[contenteditable=true]");
  if (isPicture) {
    await button("Send").waitFor();
    expect((await field.first().innerText()).trim()).toBe("");
    await page.keyboard.press("Escape");
    await button("Send").waitFor({ state: "detached" });
  } else {
    await expect.poll(() => field.first().innerText()).toBe(plain);
    await field.first().fill("");
  }
});

test("a photo that can't be compressed goes out as it is only when its sender says so", async () => {
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), page.getByTitle("Image").click()]);
  await chooser.setFiles({
    name: "old.jpg",
    mimeType: "image/jpeg",
    buffer: Buffer.from("\xff\xd8\xff, and no picture", "latin1"),
  });
  await button("Send").click();
  const question = page.getByRole("alertdialog");
  await question.getByText("This photo can't be compressed").waitFor();
  await question.getByRole("button", { name: "Cancel" }).click();
  await question.waitFor({ state: "detached" });
  await button("Send").click();
  await question.getByRole("button", { name: "Send as file" }).click();
  await page.locator("[data-bubble-row]").last().getByText("old.jpg").waitFor();
});

test("a picture that nobody here can read goes out at once when it was taken for a file", async () => {
  await page.getByTitle("More", { exact: true }).last().click();
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), button("File").click()]);
  await chooser.setFiles({
    name: "scan.tif",
    mimeType: "image/tiff",
    buffer: Buffer.from("II*\0, and more"),
  });
  await button("Send").click();
  await page.locator("[data-bubble-row]").last().getByText("scan.tif").waitFor();
});

test("what somebody cuts out of a long screenshot goes as a photo", async () => {
  await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(600, 9000);
    canvas.getContext("2d");
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File([await canvas.convertToBlob()], "chat.png"));
    document
      .querySelector("[contenteditable=true]")!
      .dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  });
  await page.getByText("chat.png goes as a file").waitFor();
  await button("Edit").click();
  const frame = page.locator("[data-crop]");
  await frame.waitFor();
  await page.waitForFunction(() => document.getAnimations().length === 0);
  await button("Crop").click();
  const { x, y, width, height } = (await frame.boundingBox())!;
  await page.mouse.move(x + width, y + height);
  await page.mouse.down();
  await page.mouse.move(x + width, y + height / 8, { steps: 5 });
  await page.mouse.up();
  await button("Done").click();
  await button("Compress").waitFor();
  await page.keyboard.press("Escape");
  await button("Discard").click();
  await button("Send").waitFor({ state: "detached" });
});

test("a small photo goes out compressed without the place that is written into it", async () => {
  await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(40, 40);
    canvas.getContext("2d");
    const picture = await canvas.convertToBlob({ type: "image/jpeg" });
    const jpeg = new Uint8Array(await picture.arrayBuffer());
    const place = new TextEncoder().encode("Exif\0\0PLACE 57.7 N 11.9 E");
    const mark = new Uint8Array([0xff, 0xe1, 0, place.length + 2]);
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File([jpeg.slice(0, 2), mark, place, jpeg.slice(2)], "garden.jpg"));
    document
      .querySelector("[contenteditable=true]")!
      .dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  });
  const read = (name: string) =>
    copies().flatMap((path) => (path.endsWith(name) ? [readFileSync(path)] : []));
  await expect.poll(() => read("/garden.jpg").some((bytes) => bytes.includes("PLACE"))).toBe(true);
  await button("Send").click();
  await expect.poll(() => read("/photo.jpg").map((bytes) => bytes.includes("PLACE"))).toEqual([false]);
  await button("Send").waitFor({ state: "detached" });
});

test("who has chosen a file from a slow disk writes at once, and it still goes out as what it is", async () => {
  await page.evaluate(() => {
    const { arrayBuffer } = Blob.prototype;
    Blob.prototype.arrayBuffer = async function () {
      await new Promise((resolve) => setTimeout(resolve, 1500));
      Object.assign(Blob.prototype, { arrayBuffer });
      return arrayBuffer.call(this);
    };
  });
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), page.getByTitle("Image").click()]);
  await chooser.setFiles({ name: "holiday", mimeType: "", buffer: Buffer.from("GIF89a") });
  await page.keyboard.type("By the sea");
  const caption = page.getByRole("textbox", { name: "Add description..." });
  expect(await caption.inputValue()).toBe("By the sea");
  await page.getByText("holiday.gif").waitFor();
  await page.keyboard.press("Escape");
  await button("Discard").click();
  await caption.waitFor({ state: "detached" });
});

/** A film of a kind that this browser has no decoder for, as phones make them: two seconds without real pictures. */
async function phoneFilm(): Promise<string> {
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat(), target });
  const source = new EncodedVideoPacketSource("hevc");
  output.addVideoTrack(source, { rotation: 90 });
  await output.start();
  const decoderConfig = {
    codec: "hvc1.1.6.L93.B0",
    codedWidth: 640,
    codedHeight: 360,
    description: new Uint8Array(23),
  };
  for (const second of [0, 1])
    await source.add(new EncodedPacket(new Uint8Array(64), "key", second, 1), { decoderConfig });
  await output.finalize();
  return Buffer.from(target.buffer!).toString("base64");
}

test("a film that the browser can't show goes out with its size and length", async () => {
  await page.evaluate(
    (film) => {
      const dataTransfer = new DataTransfer();
      const bytes = Uint8Array.from(atob(film), (letter) => letter.charCodeAt(0));
      dataTransfer.items.add(new File([bytes], "phone.mov"));
      document
        .querySelector("[data-bubble-row]")!
        .dispatchEvent(new DragEvent("drop", { bubbles: true, cancelable: true, dataTransfer }));
    },
    await phoneFilm(),
  );
  await button("Send").click();
  await expect.poll(() => films.at(-1)).toMatch(/"width":360,"height":640,"duration":2\b/);
});

/** What a phone recorded, which is built like a film. */
async function phoneSound(): Promise<Buffer> {
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat(), target });
  const source = new EncodedAudioPacketSource("aac");
  output.addAudioTrack(source);
  await output.start();
  const description = new Uint8Array([0x12, 0x08]);
  const decoderConfig = { codec: "mp4a.40.2", sampleRate: 44_100, numberOfChannels: 1, description };
  await source.add(new EncodedPacket(new Uint8Array(6), "key", 0, 1), { decoderConfig });
  await output.finalize();
  return Buffer.from(target.buffer!);
}

test("a recording that is picked as a file may become something to be heard", async () => {
  await page.getByTitle("More", { exact: true }).last().click();
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), button("File").click()]);
  await chooser.setFiles({ name: "Voice 001.m4a", mimeType: "audio/mp4", buffer: await phoneSound() });
  await button("Send").click();
  await expect.poll(() => files.at(-1)).toContain("Voice 001.m4a");
  expect(files.at(-1)).not.toContain("disable_content_type_detection");
});

test("a file on a drive that went away keeps no other from being sent", async () => {
  await page.evaluate(() => {
    const { send } = XMLHttpRequest.prototype;
    XMLHttpRequest.prototype.send = function (content) {
      if (!(content instanceof File && content.name === "far.txt")) send.call(this, content);
    };
    const dataTransfer = new DataTransfer();
    for (const name of ["far.txt", "near.txt"]) dataTransfer.items.add(new File(["some notes"], name));
    document
      .querySelector("[data-bubble-row]")!
      .dispatchEvent(new DragEvent("drop", { bubbles: true, cancelable: true, dataTransfer }));
  });
  await button("Remove: far.txt").click();
  await button("Send").click();
  await page.locator("[data-bubble-row]").last().getByText("near.txt").waitFor();
});

test("files may be dropped on the messages; who drops a folder hears why it isn't sent", async () => {
  await page.evaluate(() => {
    const dataTransfer = new DataTransfer();
    for (const name of ["one.txt", "a folder"]) dataTransfer.items.add(new File(["some notes"], name));
    // No page can make folders.
    const { webkitGetAsEntry } = DataTransferItem.prototype;
    DataTransferItem.prototype.webkitGetAsEntry = function () {
      const isDirectory = this.getAsFile()!.name === "a folder";
      return isDirectory ? ({ isDirectory } as FileSystemEntry) : webkitGetAsEntry.call(this);
    };
    for (const type of ["dragover", "drop"])
      document
        .querySelector("[data-bubble-row]")!
        .dispatchEvent(new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer }));
    Object.assign(DataTransferItem.prototype, { webkitGetAsEntry });
  });
  await page.getByText("Folders can’t be sent").waitFor();
  await page.getByText("one.txt").waitFor();
  await page.keyboard.press("Escape");
  await button("Send").waitFor({ state: "detached" });
});

/** All heights that the message with this text has, from the moment it appears. */
function watchHeight(text: string) {
  return page.evaluateHandle((text) => {
    const heights = new Set<number>();
    const look = () => {
      const rows = [...document.querySelectorAll<HTMLElement>("[data-bubble-row]")];
      const row = rows.find(({ textContent }) => textContent.includes(text));
      if (row) heights.add(row.offsetHeight);
      requestAnimationFrame(look);
    };
    look();
    return heights;
  }, text);
}

/** How many pictures the message with this text shows, each time that changes. */
function watchPictures(text: string) {
  return page.evaluateHandle((text) => {
    const counts: number[] = [];
    const look = () => {
      const rows = [...document.querySelectorAll<HTMLElement>("[data-bubble-row]")];
      const row = rows.find(({ textContent }) => textContent.includes(text));
      const count = row?.querySelectorAll("button img").length ?? 0;
      if (count !== (counts.at(-1) ?? 0)) counts.push(count);
    };
    new MutationObserver(look).observe(document.body, { childList: true, subtree: true });
    return counts;
  }, text);
}

test("pasted files go out in the order shown, photos smaller and on white, others as they are", async () => {
  await bring("paste");
  const names = () =>
    page
      .locator("[data-modal] li > button:first-child")
      .evaluateAll((all) => all.map((one) => one.ariaLabel));
  await expect.poll(names).toEqual(["half.png", "phone.HEIC", "odd\\name.txt"]);
  await button("phone.HEIC").press("Control+ArrowLeft");
  await expect.poll(names).toEqual(["phone.HEIC", "half.png", "odd\\name.txt"]);
  await page.getByRole("textbox", { name: "Add description..." }).fill("From my trip");
  const heights = await watchHeight("From my trip");
  const pictureCounts = await watchPictures("From my trip");
  await button("Send 3").click();
  await page.getByText("From my trip").first().waitFor();
  await page.getByText("odd_name.txt").first().waitFor();

  // The messages are there before their files are ready.
  const isReady = (path: string) => /\.(jpg|txt)$/.test(path);
  await expect.poll(() => copies().length === 3 && copies().every(isReady)).toBe(true);
  const sent = copies();
  const pictures = await Promise.all(sent.filter((path) => path.endsWith(".jpg")).map(look));
  expect(pictures.sort()).toEqual(["1280x640 fff 00f", "60x40 f00 00f"]);
  expect(sent.filter((path) => !path.endsWith(".jpg")).map((path) => readFileSync(path, "utf8"))).toEqual([
    "some notes",
  ]);
  // Once it is sent, no copy of it stays.
  await expect.poll(copies).toEqual([]);
  expect(await heights.evaluate((all) => [...all])).toHaveLength(1);
  // None leaves its place while its message gets its ids.
  const counts = await pictureCounts.jsonValue();
  expect(counts).toEqual(counts.toSorted());
});

test("what is about to be sent stays when the window goes over to a layout without its chat", async () => {
  const [phone, tablet] = [
    { width: 390, height: 800 },
    { width: 1280, height: 800 },
  ];
  await page.keyboard.press("Escape");
  await page.getByText("Select a conversation").waitFor();
  await page.getByText("Contacts", { exact: true }).last().click();
  await page.setViewportSize(phone);
  await page.getByText("Oscar Nyström").last().click();
  await button("Send message").click();
  await page.locator("[contenteditable=true]").last().waitFor();

  await button("More").last().click();
  await button("Checklist").click();
  const heading = page.getByPlaceholder("Checklist title");
  await heading.fill("Shopping");
  await page.setViewportSize(tablet);
  await page.waitForTimeout(1500);
  expect(await heading.inputValue()).toBe("Shopping");
  await page.setViewportSize(phone);
  await page.keyboard.press("Escape");
  await button("Discard").click();
  await heading.waitFor({ state: "detached" });

  await bring("paste");
  await button("Send 3").waitFor();
  await page.setViewportSize(tablet);
  // A chat that no layout shows is closed after a second.
  await page.waitForTimeout(1500);
  await button("Send 3").click();
  await page.getByText("Contacts", { exact: true }).first().waitFor();
  await page.setViewportSize(phone);
  await page.getByText("odd_name.txt").first().waitFor();
});
