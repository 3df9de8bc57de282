import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildSettings } from "../../protocol/BuildSettings.ts";
import type { HttpOptions, HttpRequest } from "../../protocol/HostServices.ts";
import { DataDirectory } from "../DataDirectory.ts";
import { channelServices } from "./channelServices.ts";
import { fileServices } from "./fileServices.ts";
import { httpServices } from "./httpServices.ts";
import { PathGuard } from "./PathGuard.ts";
import { readBearers, readBuildSettings } from "./readBuildSettings.ts";

const outside = mkdtempSync(join(tmpdir(), "zelk-outside-"));
const folder = mkdtempSync(join(tmpdir(), "zelk-inside-"));
const files = fileServices(new PathGuard([folder]));
let server: Server;
let origin: string;
let asked = 0;

beforeAll(async () => {
  server = createServer((request, response) => {
    asked += 1;
    if (request.url === "/slow") return;
    if (request.url === "/half") {
      response.writeHead(200, { "content-length": 4 }).write("ab");
      return;
    }
    if (request.url === "/none") response.writeHead(404);
    if (request.url === "/v1/away") response.writeHead(302, { location: "/elsewhere" });
    if (request.url === "/large") response.write("x".repeat(2000));
    response.end(`${request.method} ${request.headers.authorization ?? "nobody"}`);
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => {
  server.close();
  server.closeAllConnections();
  for (const path of [folder, outside]) rmSync(path, { recursive: true });
});

test("writes, lists, reads, renames and deletes the program's files", async () => {
  await files["files.write"](`${folder}/a/b.txt`, "héllo");
  expect(statSync(`${folder}/a/b.txt`).mode & 0o777).toBe(0o600);
  expect(await files["files.list"](`${folder}/a`)).toMatchObject([
    { name: "b.txt", isDirectory: false, size: 6 },
  ]);
  expect(Buffer.from(await files["files.read"](`${folder}/a/b.txt`, 3)).toString()).toBe("hé");
  await files["files.rename"](`${folder}/a/b.txt`, `${folder}/a/c.txt`);
  expect(await files["files.exists"](`${folder}/a/b.txt`)).toBe(false);
  await files["files.delete"](`${folder}/a`);
  expect(await files["files.list"](`${folder}/a`)).toEqual([]);
});

test("keeps to the program's folders, through links and dots too", async () => {
  writeFileSync(`${outside}/secret`, "secret");
  mkdirSync(`${folder}/tree`);
  symlinkSync(outside, `${folder}/tree/link`);
  for (const path of [`${outside}/secret`, `${folder}/../secret`, `${folder}/tree/link/secret`, "tree/x"]) {
    await expect(async () => files["files.read"](path)).rejects.toThrow("not the program's");
    await expect(async () => files["files.write"](path, "x")).rejects.toThrow("not the program's");
    await expect(async () => files["files.delete"](path)).rejects.toThrow("not the program's");
  }
  // A name that is none, after the folder that it was to be in.
  for (const name of ["", ".", "..", "../tree", "tree/../tree"])
    await expect(async () => files["files.delete"](`${folder}/tree/${name}`)).rejects.toThrow(
      "not the program's",
    );
  await expect(async () => files["files.delete"](folder)).rejects.toThrow("not the program's");
  // Deleting takes the link away, not what it leads to.
  await files["files.delete"](`${folder}/tree`);
  expect(existsSync(`${folder}/tree`)).toBe(false);
  expect(readFileSync(`${outside}/secret`, "utf8")).toBe("secret");
});

function asking(...settings: Partial<Parameters<typeof httpServices>>) {
  const { "http.request": request } = httpServices(settings[0] ?? buildSettings, settings[1] ?? new Map());
  return (what: Partial<HttpRequest> & { url: string }, options?: HttpOptions) =>
    request({ door: "summaries", maxBytes: 1_000_000, ...what }, options);
}

test("adds a secret only for the service that it belongs to", async () => {
  const settings = { ...buildSettings, summaryUrl: `${origin}/v1` };
  const ask = asking(settings, new Map([["summary", "key"]]));
  const text = async (path: string) =>
    Buffer.from((await ask({ url: origin + path, bearer: "summary" })).bytes).toString();
  expect(await text("/v1/chat")).toBe("GET Bearer key");
  await expect(text("/v10")).rejects.toThrow("not for");
  await expect(text("/v1/../other")).rejects.toThrow("not for");
  await expect(text("/v1/away")).rejects.toThrow();
  await expect(ask({ url: origin, bearer: "reviewRelay" })).rejects.toThrow("no access");
});

test("ends requests that take too long or bring too much", async () => {
  const ask = asking();
  await expect(ask({ url: `${origin}/slow`, timeoutMs: 50 })).rejects.toThrow("No answer");
  await expect(ask({ url: `${origin}/large`, maxBytes: 1000 })).rejects.toThrow("larger than 1000");
  await expect(ask({ url: "file:///etc/passwd" })).rejects.toThrow("Only web addresses");
  await expect(ask({ url: "http://127.0.0.1:2" })).rejects.toThrow("ECONNREFUSED");
});

test("a request can be followed, and given up halfway", async () => {
  const ask = asking();
  const giving = new AbortController();
  const told: number[] = [];
  const onProgress = (fraction: number) => {
    told.push(fraction);
    giving.abort();
  };
  await expect(ask({ url: `${origin}/half` }, { signal: giving.signal, onProgress })).rejects.toThrow(
    "abort",
  );
  expect(told).toEqual([0.5]);
});

test("an answer that is kept comes without its page, and once", async () => {
  const ask = asking();
  const before = asked;
  const leaving = new AbortController();
  const first = ask({ url: `${origin}/v1/chat`, keepAs: "a" }, { signal: leaving.signal });
  leaving.abort();
  const second = ask({ url: `${origin}/v1/chat`, keepAs: "a" });
  const third = first.then(() => ask({ url: `${origin}/v1/chat`, keepAs: "a" }));
  const answers = await Promise.all([first, second, third]);
  expect([new Set(answers).size, asked - before]).toEqual([1, 1]);
  for (let time = 0; time < 2; time++)
    expect(await ask({ url: `${origin}/none`, keepAs: "b" })).toMatchObject({ status: 404 });
  expect(asked - before).toBe(3);
});

test("the environment changes the settings of the build, by their types", () => {
  const environment = {
    ZELK_API_ID: "42",
    ZELK_ALLOW_BUILT_IN_CREDENTIALS: "true",
    ZELK_SUMMARY_TOKEN: "key",
  };
  expect(readBuildSettings(environment)).toEqual({
    ...buildSettings,
    apiId: 42,
    allowBuiltInCredentials: true,
  });
  expect([...readBearers(environment)]).toEqual([["summary", "key"]]);
  expect(() => readBuildSettings({ ZELK_API_ID: "forty" })).toThrow("must be a number");
});

test("credentials in the environment are there to sign in with, unless it says otherwise", () => {
  const both = { ZELK_API_ID: "42", ZELK_API_HASH: "abc" };
  const isAllowed = (environment: Record<string, string>) =>
    readBuildSettings(environment).allowBuiltInCredentials;
  expect(isAllowed(both)).toBe(true);
  expect(isAllowed({ ...both, ZELK_API_HASH: "" })).toBe(false);
  expect(isAllowed({ ...both, ZELK_ALLOW_BUILT_IN_CREDENTIALS: "false" })).toBe(false);
});

test("lists the installed fonts, and refuses what it doesn't know", async () => {
  const invoke = channelServices(new DataDirectory(folder))["channels.invoke"];
  expect(await invoke("zelk/fonts", "listFonts", null)).toContainEqual(expect.any(String));
  await expect(invoke("zelk/fonts", "constructor", null)).rejects.toThrow("no");
});
