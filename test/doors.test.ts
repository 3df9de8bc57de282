import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { type DoorName, doors } from "../protocol/doors.ts";
import { appLocaleOptions } from "../src/l10n/supportedLocales.ts";
import { legalDocuments } from "../src/legal/legalDocuments.ts";

const root = join(import.meta.dirname, "..");

/** What reaches other machines, or has another program do so. */
const ways = [
  /(?<![.\w]|async |private )fetch\([^)]/,
  /\bnew (?:WebSocket|XMLHttpRequest|EventSource|RTCPeerConnection|WebTransport)\(/,
  /\b(?:sendBeacon|navigator\.geolocation)\b|"_blank"/,
  /<iframe\b|createElement\("iframe"\)/,
  /^import (?!type).* from "node:(?:https?|http2|net|tls|dgram|dns)"/m,
  /(?<![.\w])(?:spawn|execFile|fork)\(/,
];

const here = "It stays on this machine.";
const named = "Each request names its door.";

/** Where such a way begins, and through which door it leads. Whatever else asks a server does so through `WebServices`. */
const places: Readonly<Record<string, DoorName | typeof here | typeof named>> = {
  "host/RunningHost.ts": here,
  "host/films/FilmInput.ts": here,
  "host/films/SegmentWriter.ts": here,
  "host/server/HostServer.ts": here,
  "host/services/checkFrame.ts": "miniApps",
  "host/services/httpServices.ts": named,
  "host/services/runOpener.ts": "links",
  "host/session/LibraryProcess.ts": "telegram",
  "host/window/leavesDialog.ts": here,
  "host/window/openWindow.ts": "browser",
  "src/calls/engine/CallConnection.ts": "calls",
  "src/chat/composer/attachments/files/pictureSize.ts": here,
  "src/chat/composer/attachments/photos/photos.worker.ts": here,
  "src/chat/composer/attachments/prepare/isSound.ts": here,
  "src/chat/location/currentPosition.ts": "browser",
  "src/imageEditor/ImageEditor.ts": here,
  "src/media/images/isStill.ts": here,
  "src/media/images/readToFit.ts": here,
  "src/media/video/makeFilm.ts": here,
  "src/media/video/player/VideoSource.ts": here,
  "src/miniApps/MiniAppFrame.ts": "miniApps",
  "src/platform/host/HostConnection.ts": here,
  "src/platform/host/SocketTdBindings.ts": here,
  "src/platform/host/createHostPlatform.ts": "links",
  "src/platform/host/uploadFile.ts": here,
  "src/start/session.ts": here,
  "src/stickers/vector/InflatedStickers.ts": here,
};

test("whoever opens a way out says through which door", () => {
  const files = ["host", "protocol", "src"].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: "utf8" }).map((path) => `${folder}/${path}`),
  );
  const programs = files.filter(
    (path) => /\.(?:tsx?|mjs)$/.test(path) && !/\.test\.|\/testing\/|\/generated\//.test(path),
  );
  const found = programs.filter((path) => {
    const text = readFileSync(join(root, path), "utf8");
    return ways.some((way) => way.test(text));
  });
  expect(found.sort()).toEqual(Object.keys(places).sort());
});

test("the privacy policy tells of every door, in all languages", async () => {
  const told = new Set(Object.values(doors).flatMap((door) => door.told ?? []));
  for (const { key } of appLocaleOptions) {
    const paragraphs = (await legalDocuments.privacy.load(key)).match(/^[•・]/gm);
    expect([key, [...told]]).toEqual([key, paragraphs!.map((_, index) => index + 1)]);
  }
});
