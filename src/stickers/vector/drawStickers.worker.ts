/*
 * Draws sticker frames for the page, in a worker. An "open" message fetches and inflates the
 * document and gives it to a player; once that has loaded, the page learns its frame count and
 * duration and can order frames by id. The pictures for one "draw" message go back together, taken
 * from drawnFrames where they were kept. A player lives until "close" or a failure to open, which
 * also drop its kept pictures.
 */
import { DotLottie } from "@lottiefiles/dotlottie-web";
import wasmAddress from "@lottiefiles/dotlottie-web/dotlottie-player.wasm?url";
import { DrawnFrames } from "./DrawnFrames.ts";
import { InflatedStickers } from "./InflatedStickers.ts";
import type { FrameOrder, FramePicture, FromWorker, PixelSize, ToWorker } from "./messages.ts";

DotLottie.setWasmUrl(new URL(wasmAddress, import.meta.url).href);

const stickers = new InflatedStickers();
const drawnFrames = new DrawnFrames();
interface Player {
  readonly address: string;
  /** Missing while the document is being fetched. */
  lottie?: DotLottie;
}

const players = new Map<number, Player>();
/** The last worker fell silent while it drew many: this one tells of each, which costs the page time. */
const isSearching = self.name === "searching";

// To the types this worker is a window, whose messages take other arguments.
const page = self as unknown as {
  postMessage(message: FromWorker, transfer?: Transferable[]): void;
};

self.onmessage = ({ data }: MessageEvent<ToWorker>) => {
  switch (data.type) {
    case "open":
      open(data.id, data.address, data.size).catch(() => fail(data.id));
      break;
    case "draw":
      draw(data.orders);
      break;
    case "close":
      close(data.id);
  }
};

async function open(id: number, address: string, size: PixelSize): Promise<void> {
  const player: Player = { address };
  players.set(id, player);
  const document = await stickers.document(address);
  // The id may have been closed during the fetch; a player made now would never be destroyed.
  if (players.get(id) !== player) return;
  const lottie = new DotLottie({ canvas: size, data: document, useFrameInterpolation: false });
  player.lottie = lottie;
  // It reads the document right after this, in the same breath.
  lottie.addEventListener("ready", () => {
    // If reading the document never ends, "done" is never sent, and the page knows from "begun"
    // which file to blame.
    page.postMessage({ type: "begun", address });
    queueMicrotask(() => page.postMessage({ type: "done" }));
  });
  lottie.addEventListener("loadError", () => breakDown(address));
  lottie.addEventListener("load", () => {
    page.postMessage({ type: "opened", id, frames: lottie.totalFrames, seconds: lottie.duration });
  });
}

function draw(orders: readonly FrameOrder[]): void {
  const pictures: FramePicture[] = [];
  for (const { id, frame, spare } of orders) {
    const player = players.get(id);
    // Skipped orders still end in a "drawn" message, perhaps an empty one, without which the page
    // would wait for this round.
    if (!player?.lottie) continue;
    try {
      const drawn = drawnFrames.get(id, frame) ?? drawFrame(player.lottie, id, frame);
      const pixels = spare?.byteLength === drawn.byteLength ? spare : new ArrayBuffer(drawn.byteLength);
      // The pixels are copied because transferring a buffer takes it away from this side, and
      // drawn belongs to the player or to drawnFrames.
      new Uint8Array(pixels).set(drawn);
      pictures.push({ id, pixels });
    } catch {
      // No "drawn" follows: the page replaces the whole worker when it hears "broken".
      breakDown(player.address);
      return;
    }
  }
  page.postMessage(
    { type: "drawn", pictures },
    pictures.map(({ pixels }) => pixels),
  );
}

function drawFrame(lottie: DotLottie, id: number, frame: number): Uint8Array {
  // Sent before the drawing, so that if this frame never finishes, the last address the page heard
  // is the guilty one.
  if (isSearching) page.postMessage({ type: "begun", address: players.get(id)!.address });
  lottie.setFrame(frame);
  const drawn = lottie.buffer!;
  drawnFrames.keep(id, frame, drawn);
  return drawn;
}

function breakDown(address: string): void {
  page.postMessage({ type: "broken", address });
}

function fail(id: number): void {
  // Closed in the meantime, so nobody waits for the news.
  if (!players.has(id)) return;
  close(id);
  page.postMessage({ type: "failed", id });
}

function close(id: number): void {
  const player = players.get(id);
  players.delete(id);
  drawnFrames.forget(id);
  player?.lottie?.destroy();
}
