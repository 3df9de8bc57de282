/*
 * Runs a real HostServer on a free port over a throwaway data directory and speaks to it with
 * plain requests, raw connections and WebSockets. beforeAll fills the directory, starts the server
 * and goes in through a first address, which leaves the base path and the cookie for the tests
 * after it. The server, the directory and the accepted list are shared, so a test sees what
 * earlier ones left: the socket test counts on nothing having been accepted before it.
 */
import { once } from "node:events";
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  realpathSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { type IncomingHttpHeaders, type IncomingMessage, request } from "node:http";
import { connect, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { WebSocket } from "ws";
import { fileAddress } from "../../src/platform/fileAddress.ts";
import { DataDirectory } from "../DataDirectory.ts";
import type { Films } from "../films/Films.ts";
import type { SessionKeeper } from "../session/SessionKeeper.ts";
import { codeLifeMs } from "./AccessGuard.ts";
import { HostServer } from "./HostServer.ts";

interface Answer {
  status: number | undefined;
  headers: IncomingHttpHeaders;
  body: string;
}

let data: DataDirectory;
let server: HostServer;
let home: string;
let cookie: string;
const accepted: string[] = [];

beforeAll(async () => {
  data = new DataDirectory(realpathSync(mkdtempSync(join(tmpdir(), "zelk-server-"))));
  // Holds files that must be served next to ones that must not. The photo's name has characters
  // with a meaning in addresses, and its ten digits make the ranges below easy to check.
  for (const [path, content] of Object.entries({
    "page/index.html": "<title>Zelk</title>",
    "support/tdlib/td.binlog": "login key",
    "support/tdlib/files/photos/a b#1%?.jpg": "0123456789",
    "support/tdlib/profile_photos/1.jpg": "face",
    "support/tdlib/passport/1.jpg": "identity card",
    "support/tdlib/account-2/td.binlog": "login key",
    "support/tdlib/account-2/db.sqlite": "messages",
    "support/tdlib/account-2/stickers/1.webp": "sticker",
    "support/tdlib/account-2/files/page.html": "<script>alert(1)</script>",
    "support/emoji_fonts/font.ttf": "font",
    "temporary/edit.png": "png",
    "documents/account_session_backups/1.json": "session",
    "preferences.json": "{}",
  })) {
    mkdirSync(join(data.root, path, ".."), { recursive: true });
    writeFileSync(join(data.root, path), content);
  }
  // The link lies in a served folder but leads to a refused file, so checking the path's text
  // alone would let it through.
  symlinkSync(join(data.support, "tdlib/td.binlog"), join(data.support, "tdlib/files/link.jpg"));
  // accept notes the call and closes the socket at once, so openSocket needn't; attachLibrary's
  // false makes the server answer 404 for "td".
  const sessions = {
    accept: (socket: WebSocket) => {
      accepted.push("services");
      socket.close();
    },
    attachLibrary: () => false,
  };
  const keeper = sessions as unknown as SessionKeeper;
  server = await HostServer.listen(0, join(data.root, "page"), data, keeper, {} as Films, "https:");

  // The cookie's value stays good as long as this server lives, while the code is used up here.
  // Everything after the first semicolon is for the browser and isn't sent back.
  const entry = await get(new URL(server.newAddress()));
  home = entry.headers.location ?? "";
  cookie = entry.headers["set-cookie"]?.[0]?.split(";")[0] ?? "";
});

afterAll(() => {
  server.close();
  rmSync(data.root, { recursive: true });
});

/** Unlike `fetch`, this sends paths and headers exactly as given. */
function get(target: URL | string, headers: Record<string, string> = {}): Promise<Answer> {
  // A URL has already resolved its dots; a string goes out untouched, which the tests with ".."
  // and "//" rely on.
  const path = typeof target === "string" ? target : target.pathname + target.search;
  return new Promise((resolve, reject) => {
    request({ host: "127.0.0.1", port: server.port, path, headers }, (response) => {
      let body = "";
      response.on("data", (text) => {
        body += text;
      });
      response.on("end", () => resolve({ status: response.statusCode, headers: response.headers, body }));
    })
      .on("error", reject)
      .end();
  });
}

function openFile(path: string, headers: Record<string, string> = {}): Promise<Answer> {
  return get(home + fileAddress(path).slice(1), { cookie, ...headers });
}

test("an address opens the program once", async () => {
  const address = new URL(server.newAddress());
  expect((await get(address)).status).toBe(303);
  expect((await get(address)).status).toBe(403);
  expect((await get("/open")).status).toBe(403);
  const page = await get(home, { cookie });
  expect(page.body).toBe("<title>Zelk</title>");
  expect(page.headers["content-security-policy"]).toContain("default-src 'none'");
});

test("an address that nobody uses stops working", async () => {
  // Only setTimeout is replaced, so that files and connections work as usual. Both addresses must
  // be made before the clock moves, since the timers for the codes and the entry page start then.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const address = new URL(server.newAddress());
  await server.newWindowAddress();
  vi.advanceTimersByTime(codeLifeMs);
  vi.useRealTimers();
  expect((await get(address)).status).toBe(403);
  expect(existsSync(data.entryPage)).toBe(false);
});

test("two windows that open at the same time both come in, and no third", async () => {
  // The second call finds the code still waiting and raises its count from 1 to 2. The first visit
  // lowers it to 1 and leaves the file, the second deletes both, and the third is refused. A
  // window still awaited from an earlier test would shift these counts.
  await server.newWindowAddress();
  await server.newWindowAddress();
  // The colon keeps the pattern from matching "http-equiv", and the quotation mark ends the
  // address.
  const address = new URL(/http:[^"]+/.exec(readFileSync(data.entryPage, "utf8"))?.[0] ?? "");
  expect((await get(address)).status).toBe(303);
  expect(existsSync(data.entryPage)).toBe(true);
  expect((await get(address)).status).toBe(303);
  expect((await get(address)).status).toBe(403);
  expect(existsSync(data.entryPage)).toBe(false);
});

/**
 * Each entry breaks one condition. Those about origin and host carry the right cookie, so that
 * nothing else can be the reason for the refusal.
 */
const strangers: { what: string; headers: Record<string, string>; withCookie?: boolean }[] = [
  { what: "no secret", headers: {} },
  { what: "a wrong secret", headers: { cookie: `zelk=${"0".repeat(64)}` } },
  { what: "a foreign origin", headers: { origin: "https://example.org" }, withCookie: true },
  { what: "another local server's origin", headers: { origin: "http://127.0.0.1:1" }, withCookie: true },
  { what: "a foreign host name", headers: { host: "example.org" }, withCookie: true },
];

test.each(strangers)("refuses requests and sockets with $what", async ({ headers, withCookie }) => {
  const all = { ...(withCookie && { cookie }), ...headers };
  for (const path of ["", "file/x", "index.html"]) expect((await get(home + path, all)).status).toBe(403);
  const origin = `http://127.0.0.1:${server.port}`;
  expect(await openSocket({ origin, ...all })).toBe("403");
});

test("opens a socket for the program's own page only", async () => {
  const origin = `http://127.0.0.1:${server.port}`;
  expect(await openSocket({ cookie })).toBe("403");
  expect(accepted).toEqual([]);
  expect(await openSocket({ cookie, origin })).toBe("open");
  expect(accepted).toEqual(["services"]);
  expect(await openSocket({ cookie, origin }, "td?session=other")).toBe("404");
});

test("a malformed request ends only itself", async () => {
  // Neither can be parsed as an address. A plain request is then refused with 403; a socket
  // request passes the guard, which looks at headers only, and ends with 404.
  for (const path of ["//", "http://"]) {
    expect((await get(path, { cookie })).status).toBe(403);
    expect(await openSocketAt(path, { cookie, origin: `http://127.0.0.1:${server.port}` })).toBe("404");
  }
  expect((await get(home, { cookie })).status).toBe(200);
});

/** Asks for a socket with a path exactly as given. */
function openSocketAt(path: string, headers: Record<string, string>): Promise<string | undefined> {
  return new Promise((resolve, reject) => {
    const upgrade = { connection: "Upgrade", upgrade: "websocket" };
    request(
      { host: "127.0.0.1", port: server.port, path, headers: { ...upgrade, ...headers } },
      (response) => {
        response.resume();
        resolve(String(response.statusCode));
      },
    )
      .on("error", reject)
      .end();
  });
}

test("a stranger's broken request for a socket doesn't end the program", async () => {
  const ask = (path: string) =>
    new Promise<Socket>((resolve) => {
      const socket = connect(server.port, "127.0.0.1", () => {
        const lines = [`GET ${path} HTTP/1.1`, "Host: x", "Connection: Upgrade", "Upgrade: websocket"];
        socket.write(`${lines.join("\r\n")}\r\n\r\n`, () => resolve(socket));
      });
    });
  (await ask("//")).resume();
  // A reset can hit the server while it writes its refusal, and an error event without a listener
  // would end the process. Whether it hits is a matter of timing, hence several tries.
  for (let count = 0; count < 20; count++) (await ask("/")).resetAndDestroy();
  expect((await get(home, { cookie })).status).toBe(200);
});

function openSocket(headers: Record<string, string>, name = "services"): Promise<string> {
  return new Promise((resolve) => {
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}${home}${name}`, { headers });
    socket.on("open", () => resolve("open"));
    // The status is taken from the error's text, such as "403" from "Unexpected server response:
    // 403". Failures resolve too, so tests compare plain strings.
    socket.on("error", (error) => resolve(/\d{3}/.exec(error.message)?.[0] ?? error.message));
  });
}

test("serves downloads, caches and temporary files", async () => {
  expect((await openFile(join(data.support, "tdlib/files/photos/a b#1%?.jpg"))).body).toBe("0123456789");
  expect((await openFile(join(data.support, "tdlib/profile_photos/1.jpg"))).body).toBe("face");
  expect((await openFile(join(data.support, "tdlib/account-2/stickers/1.webp"))).body).toBe("sticker");
  expect((await openFile(join(data.support, "emoji_fonts/font.ttf"))).body).toBe("font");
  expect((await openFile(join(data.temporary, "edit.png"))).body).toBe("png");
  const received = await openFile(join(data.support, "tdlib/account-2/files/page.html"));
  expect(received.status).toBe(200);
  expect(received.headers["content-security-policy"]).toContain("sandbox");
});

test.each([
  "support/tdlib/td.binlog",
  "support/tdlib/passport/1.jpg",
  "support/tdlib/account-2/td.binlog",
  "support/tdlib/account-2/db.sqlite",
  "support/tdlib/profile_photos/../td.binlog",
  "support/tdlib/files/../td.binlog",
  "support/tdlib/files/link.jpg",
  "documents/account_session_backups/1.json",
  "preferences.json",
  "temporary/../preferences.json",
  "temporary",
])("doesn't serve %s", async (path) => {
  const encoded = `${data.root}/${path}`.split("/").map(encodeURIComponent).join("/");
  // The URL parser resolves ".." and "%2e%2e" between slashes by itself. With "%2f" it sees one
  // long name, so the dots survive until the path is decoded and the file check has to catch them.
  for (const address of [encoded, encoded.replaceAll("..", "%2e%2e"), encoded.replaceAll("/", "%2f")]) {
    const answer = await get(`${home}file${address}`, { cookie });
    expect(answer.status).toBeGreaterThanOrEqual(400);
  }
});

test("takes in a picked file under its own name, in the temporary directory only", async () => {
  const address = `http://127.0.0.1:${server.port}${home}upload/`;
  const put = (name: string, headers = { cookie }) =>
    fetch(address + encodeURIComponent(name), { method: "PUT", body: "content", headers });
  // Pairs of the name sent and the name kept: folders are cut off, and a backslash, a line break
  // and a null character become underscores. 127 of these two-byte letters make 254 bytes, just
  // within the 255 that common file systems allow for a name.
  for (const [name, kept] of [
    ["my trip.jpg", "my trip.jpg"],
    ["../../my trip.jpg", "my trip.jpg"],
    ["odd\\na\nme", "odd_na_me"],
    ["..\\..\0", ".._.._"],
    ["/etc/passwd", "passwd"],
    ["旅行..最终版 🏝️ ", "旅行..最终版 🏝️ "],
    ["ё".repeat(127), "ё".repeat(127)],
  ] as const) {
    const path = await (await put(name)).text();
    expect(path.replace(/upload-\w+/, "upload-")).toBe(join(data.temporary, "upload-", kept));
    expect(readFileSync(path, "utf8")).toBe("content");
  }
  expect((await put("x", { cookie: "" })).status).toBe(403);
});

test("takes in nothing under a name that is none, and deletes nothing for it", async () => {
  const everything = () => readdirSync(data.root, { recursive: true }).map(String).sort();
  const before = everything();
  // Encoding turns the slashes into "%2F", so fetch can't shorten "x/.." before sending. The last
  // name has 256 bytes, one more than fits.
  for (const name of ["x/..", "x/.", "../../", "/", "", "ё".repeat(128)]) {
    const address = `http://127.0.0.1:${server.port}${home}upload/${encodeURIComponent(name)}`;
    const { status } = await fetch(address, { method: "PUT", body: "content", headers: { cookie } });
    expect([name, status, everything()]).toEqual([name, 400, before]);
  }
});

test("refuses a file that the disk has no room for before it comes, and keeps nothing of one that breaks off", async () => {
  const before = readdirSync(data.temporary);
  const put = (length: number) =>
    request({
      host: "127.0.0.1",
      port: server.port,
      path: `${home}upload/film.mp4`,
      method: "PUT",
      headers: { cookie, "content-length": length },
    });
  // Only the beginning is ever sent, so the answer must rest on the announced length.
  const tooLarge = put(2 ** 60);
  tooLarge.write("beginning");
  const [answer] = (await once(tooLarge, "response")) as [IncomingMessage];
  expect(answer.statusCode).toBe(507);
  tooLarge.destroy();

  const brokenOff = put(1000);
  // Destroying a request without an answer raises an error event, which would fail the run if
  // nobody listened.
  brokenOff.on("error", () => {});
  brokenOff.write("beginning");
  // Waits until the upload has reached the disk; breaking off earlier would prove nothing.
  await vi.waitFor(() => expect(readdirSync(data.temporary)).toHaveLength(before.length + 1));
  brokenOff.destroy();
  await vi.waitFor(() => expect(readdirSync(data.temporary)).toEqual(before));
});

test("doesn't leave the page's own folder", async () => {
  // preferences.json exists right above the page's folder, so a path that got out would be
  // answered with 200. The first form is resolved by the URL parser and falls outside the base
  // path; the other two reach the folder check as "../preferences.json".
  for (const path of ["../preferences.json", "%2e%2e%2fpreferences.json", "..%2fpreferences.json"])
    expect((await get(home + path, { cookie })).status).toBeGreaterThanOrEqual(400);
});

// The file has ten bytes, 0 to 9. "-2" means the last two, so 10 - 2 = 8 is the start; 99 is cut
// to 9; 10 lies past the end. Two ranges at once get the whole file.
test.each([
  { range: "bytes=2-4", status: 206, body: "234", sent: "bytes 2-4/10" },
  { range: "bytes=7-", status: 206, body: "789", sent: "bytes 7-9/10" },
  { range: "bytes=-2", status: 206, body: "89", sent: "bytes 8-9/10" },
  { range: "bytes=8-99", status: 206, body: "89", sent: "bytes 8-9/10" },
  { range: "bytes=10-", status: 416, body: "", sent: "bytes */10" },
  { range: "bytes=0-1,4-5", status: 200, body: "0123456789", sent: undefined },
])("answers the range $range", async ({ range, status, body, sent }) => {
  const answer = await openFile(join(data.support, "tdlib/files/photos/a b#1%?.jpg"), { range });
  expect(answer).toMatchObject({ status, body });
  expect(answer.headers["content-range"]).toBe(sent);
});
