/*
 * Connects pages to a running host with the real library, and checks what becomes of them and
 * their accounts when pages reload, take over from each other or send nonsense, and when the
 * library or the host dies. `start` keeps the run in `host` and enters its address before any page
 * connects. `openAccount` brings a client to the point where it holds the database, so that a
 * session that wasn't cleared away gets in the way of the next. The first group shares one host,
 * so each test must leave it running and free for another page; the second gets a new host for
 * each test.
 */
import { appendFileSync, existsSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from "vitest";
import { BusyError, socketAddress } from "../../src/platform/host/HostConnection.ts";
import { connectPage, enter, type PageSide } from "../support/connectPage.ts";
import { type HostRun, libraryProcess, runHost } from "../support/runHost.ts";

let host: HostRun;

async function start(): Promise<void> {
  host = await runHost({ simulator: null });
  await enter(host.address);
}
/**
 * Looks up `host` when it is called. `host.stop` itself couldn't be handed to the hooks, as there
 * is no host yet when they are registered.
 */
const stop = () => host.stop();

/** Opens the account's database, as far as the library goes without a network. */
async function openAccount(page: PageSide): Promise<number> {
  const client = page.library.createClientId();
  const directory = join(host.data, "support/tdlib");
  page.library.send(
    client,
    JSON.stringify({
      "@type": "setTdlibParameters",
      database_directory: directory,
      files_directory: join(directory, "files"),
      use_message_database: true,
      api_id: 1,
      api_hash: "test",
      system_language_code: "en",
      device_model: "Test",
      application_version: "1",
    }),
  );
  // This state comes after the database has been opened. If an earlier client still held it, the
  // state wouldn't come and the poll would run out.
  await expect.poll(() => page.texts.join()).toContain("authorizationStateWaitPhoneNumber");
  return client;
}

describe("a host that goes on", () => {
  beforeAll(start);
  afterAll(stop);

  test("a reloaded page starts from nothing and finds the account's database free", async () => {
    for (let reload = 0; reload < 3; reload += 1) {
      const page = await connectPage();
      // Client numbers begin at 1 again for each page, so nothing of the page before is left in
      // the count.
      expect(await openAccount(page)).toBe(1);
      page.close();
      // Cut short on purpose: it matches both `authorizationStateClosing` and
      // `authorizationStateClosed`.
      expect(page.texts.join()).not.toMatch(/authorizationStateClos/);
    }
    expect(existsSync(join(host.data, "support/tdlib/td.binlog"))).toBe(true);
  });

  test("a second window is refused until it takes over, and never sees the first one's accounts closing", async () => {
    const first = await connectPage();
    await openAccount(first);
    await expect(connectPage()).rejects.toThrow(BusyError);

    const second = await connectPage(true);
    expect(await first.host.ended).toBe("takenOver");
    // Waits until the first page's library connection is over, so that a late text would already
    // be in the list checked next.
    await first.library.lost;
    expect(first.texts.join()).not.toMatch(/authorizationStateClos/);
    await openAccount(second);
    expect(second.texts.join()).not.toMatch(/authorizationStateClos/);
    second.close();
  });

  test("a page that closes a client hears of it", async () => {
    const page = await connectPage();
    const client = await openAccount(page);
    // No client 99 was opened. Waiting for one that isn't there has to end at once, or the test
    // would hang here.
    await page.library.whenClosed(99);
    page.library.send(client, '{"@type":"close"}');
    await page.library.whenClosed(client);
    expect(page.texts.at(-1)).toContain("authorizationStateClosed");
    page.close();
  });

  test("calls come back with a result or an error, in order with the requests", async () => {
    const page = await connectPage();
    // An error that the library answers with is still a result, so the promise is fulfilled. The
    // refusals further down reject instead. Without any answer, parsing the empty string throws
    // and the test fails.
    expect(JSON.parse((await page.library.execute('{"@type":"testSquareInt","x":3}')) ?? "")).toMatchObject({
      "@type": "error",
    });
    const entities = await page.library.execute('{"@type":"getTextEntities","text":"@example"}');
    expect(entities).toContain("textEntityTypeMention");
    await expect(page.library.exportSessionString("/etc/passwd", 1, 1)).rejects.toThrow("not the program's");
    await expect(page.host.call("files.read", join(host.data, "nothing"))).rejects.toThrow();
    page.close();
  });

  test("when the library dies, everything under way fails and the next page works", async () => {
    const page = await connectPage();
    await openAccount(page);
    // A mark to recognise: after the library's death the same words must be found in the crash
    // log, whose path the host prints among its errors.
    appendFileSync(join(host.data, "library.log"), "Out of luck");
    process.kill(libraryProcess(host), "SIGKILL");
    expect(await page.host.ended).toBe("libraryStopped");
    expect((await page.library.lost).message).toContain("Telegram's library");
    await expect(page.library.execute("{}")).rejects.toThrow("Telegram's library");
    // The host still runs, but this page's connection ended along with the library, so calls that
    // have nothing to do with the library fail too.
    await expect(page.host.call("files.exists", host.data)).rejects.toThrow("connection");

    // The first round shows that a new library is there after the death, the second that it
    // outlasts a page as usual.
    for (let reload = 0; reload < 2; reload += 1) {
      const next = await connectPage();
      await openAccount(next);
      next.close();
    }
    const log = join(host.data, "library.crash.log");
    expect(readFileSync(log, "utf8")).toContain("Out of luck");
    expect(host.errors()).toContain(log);
  });

  test("a malformed message closes its own socket, and the program goes on", async () => {
    const broken = new Uint8Array([255, 255, 255, 255, 1]);
    const stranger = new WebSocket(socketAddress("services"));
    // This socket sends the bytes as its very first message, while the loop below sends them over
    // sockets of pages that are already connected.
    stranger.onopen = () => stranger.send(broken);
    await new Promise((resolve) => {
      stranger.onclose = resolve;
    });

    for (const name of ["services", "td"]) {
      const page = await connectPage();
      page.sendRaw(name, name === "td" ? "#1 {" : broken);
      await page.host.ended;
    }
    // Null as long as the process hasn't exited by itself; the page that connects next shows that
    // it also answers.
    expect(host.process.exitCode).toBeNull();
    (await connectPage()).close();
  });

  test("a second start gives an address of the program that runs", async () => {
    const second = await runHost({ simulator: null, data: host.data });
    expect(new URL(second.address).port).toBe(new URL(host.address).port);
    await enter(second.address);
    (await connectPage()).close();
  });

  test("a second start says so when the program that runs is suspended", async () => {
    host.process.kill("SIGSTOP");
    try {
      await expect(runHost({ simulator: null, data: host.data })).rejects.toThrow("doesn't answer");
    } finally {
      // Also when the expectation fails, since a suspended host could neither serve the tests that
      // follow nor react to being stopped.
      host.process.kill("SIGCONT");
    }
  });

  test("preferences that can't be stored fail, and are stored later", async () => {
    const page = await connectPage();
    // A file in the data directory's place takes writes as little as a full disk.
    const away = `${host.data}-away`;
    renameSync(host.data, away);
    writeFileSync(host.data, "");
    await expect(page.host.call("preferences.write", { a: 1 })).rejects.toThrow("EEXIST");
    rmSync(host.data);
    renameSync(away, host.data);
    await page.host.call("preferences.write", { b: 2 });
    // The first call failed, yet its `a` wasn't lost: the next write stores both together.
    expect(JSON.parse(readFileSync(join(host.data, "preferences.json"), "utf8"))).toEqual({ a: 1, b: 2 });
    page.close();
  });
});

describe("a host that ends", () => {
  beforeEach(start);
  afterEach(stop);

  test("a host that is told to stop closes the accounts first", async () => {
    const page = await connectPage();
    await openAccount(page);
    const library = libraryProcess(host);
    host.process.kill("SIGTERM");
    expect(await page.host.ended).toBe("hostStopped");
    await page.library.lost;
    expect(page.texts.join()).not.toMatch(/authorizationStateClos/);
    // Signal 0 is never delivered and only asks whether the process exists. ESRCH means that the
    // library is gone, which may take up to a minute.
    await vi.waitFor(() => expect(() => process.kill(library, 0)).toThrow("ESRCH"), 60_000);
  });

  test("a host that is killed takes its library along, and the next start gets the accounts", async () => {
    const page = await connectPage();
    await openAccount(page);
    await page.host.call("preferences.write", { slots: ["0", "3"] });
    host.process.kill("SIGKILL");
    // A killed host can't say goodbye, so the page learns only that the connection broke, unlike
    // the `hostStopped` of an orderly end.
    expect(await page.host.ended).toBe("broken");

    const again = await runHost({ simulator: null, data: host.data });
    await enter(again.address);
    const next = await connectPage();
    expect(next.host.welcome.preferences).toEqual({ slots: ["0", "3"] });
    // Works only if the old library has let go of the database, although nobody was left to tell
    // it to close.
    await openAccount(next);
    next.close();
    // Stopped here because `afterEach` knows only the run in `host`.
    await again.stop();
  });
});
