import { DotLottie } from "@lottiefiles/dotlottie-web";
import wasmAddress from "@lottiefiles/dotlottie-web/dotlottie-player.wasm?url";
import { DrawnFrames } from "./DrawnFrames.ts";
import { InflatedStickers } from "./InflatedStickers.ts";
import type { FrameOrder, FramePicture, FromWorker, PixelSize, ToWorker } from "./messages.ts";

DotLottie.setWasmUrl(new URL(wasmAddress, import.meta.url).href);

const stickers = new InflatedStickers();
const drawnFrames = new DrawnFrames();
/** Null while the document is being fetched. */
const players = new Map<number, DotLottie | null>();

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
  players.set(id, null);
  const document = await stickers.document(address);
  if (!players.has(id)) return;
  const player = new DotLottie({ canvas: size, data: document, useFrameInterpolation: false });
  players.set(id, player);
  player.addEventListener("loadError", () => fail(id));
  player.addEventListener("load", () => {
    page.postMessage({ type: "opened", id, frames: player.totalFrames, seconds: player.duration });
  });
}

function draw(orders: readonly FrameOrder[]): void {
  const pictures: FramePicture[] = [];
  for (const { id, frame, spare } of orders) {
    const player = players.get(id);
    if (!player) continue;
    try {
      const drawn = drawnFrames.get(id, frame) ?? drawFrame(player, id, frame);
      const pixels = spare?.byteLength === drawn.byteLength ? spare : new ArrayBuffer(drawn.byteLength);
      new Uint8Array(pixels).set(drawn);
      pictures.push({ id, pixels });
    } catch {
      fail(id);
    }
  }
  page.postMessage(
    { type: "drawn", pictures },
    pictures.map(({ pixels }) => pixels),
  );
}

function drawFrame(player: DotLottie, id: number, frame: number): Uint8Array {
  player.setFrame(frame);
  const drawn = player.buffer!;
  drawnFrames.keep(id, frame, drawn);
  return drawn;
}

function fail(id: number): void {
  if (!players.has(id)) return;
  close(id);
  page.postMessage({ type: "failed", id });
}

function close(id: number): void {
  const player = players.get(id);
  players.delete(id);
  drawnFrames.forget(id);
  player?.destroy();
}
