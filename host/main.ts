import { rmSync } from "node:fs";
import { release, type } from "node:os";
import { fileURLToPath } from "node:url";
import type { HostServices } from "../protocol/HostServices.ts";
import { DataDirectory } from "./DataDirectory.ts";
import { Films } from "./films/Films.ts";
import { type HostOptions, parseOptions } from "./options.ts";
import { PlainError } from "./PlainError.ts";
import { askRunningHost, readHostRecord, withdrawHostKey, writeHostRecord } from "./RunningHost.ts";
import { HostServer } from "./server/HostServer.ts";
import { partSource } from "./server/partSource.ts";
import { channelServices } from "./services/channelServices.ts";
import { demoEmojiFonts, demoWeb } from "./services/demoWeb.ts";
import { externalServices } from "./services/externalServices.ts";
import { fileServices } from "./services/fileServices.ts";
import { httpServices } from "./services/httpServices.ts";
import { PathGuard } from "./services/PathGuard.ts";
import { PreferenceStore } from "./services/PreferenceStore.ts";
import { readBearers, readBuildSettings } from "./services/readBuildSettings.ts";
import { LibraryProcess } from "./session/LibraryProcess.ts";
import { SessionKeeper } from "./session/SessionKeeper.ts";
import { ProgramWindow } from "./window/ProgramWindow.ts";
import { tidyUp } from "./window/tidyUp.ts";

const firstPort = 47_680;
/** A start that waits for this end has more patience. */
const stopLimitMs = 12_000;
const builtPage = fileURLToPath(new URL("../page", import.meta.url));

/** Starts the program as the command line says. Fails with a `PlainError` for what the user can mend. */
export async function main(args: string[], pageFolder = builtPage): Promise<void> {
  const options = parseOptions(args);
  // Nothing leaves the machine in the demo.
  const window = options.window ? ProgramWindow.prepare(options.simulator !== undefined) : null;
  const data =
    options.simulator && options.data === undefined
      ? DataDirectory.forDemo()
      : new DataDirectory(options.data ?? DataDirectory.defaultRoot);

  const address = await askRunningHost(data, window ? "window" : "print");
  if (address !== null) {
    if (window) await window.openAndLeave(address, data.windowProfile);
    else console.log(address);
    return;
  }

  const preferences = new PreferenceStore(data.preferencesFile);
  const last = readHostRecord(data);
  // What waits there to be sent came along.
  if (last && last.root !== data.root)
    await preferences.renamePath(`${last.root}/temporary/`, `${data.temporary}/`).catch(console.error);
  withdrawHostKey(data);
  data.removeOldTemporary();
  const films = new Films(data.temporary, (name) => partSource(data, sessions, name));
  const demo = options.simulator ? await startDemoServices() : null;
  // The demo's own shop, so that nothing leaves the machine.
  const frameSource = demo?.shop ?? "https:";
  const simulator = options.simulator && { shop: demo?.shop, ...options.simulator };
  const sessions = startSessions(
    { ...options, simulator },
    data,
    preferences,
    films,
    frameSource,
    demo?.summaries,
  );
  const usualPort = options.port || last?.usualPort || firstPort;
  const ports = options.port === undefined ? [usualPort, last?.port ?? 0, 0] : [options.port];
  const server = await listen(ports, data, sessions, films, pageFolder, frameSource);
  writeHostRecord(data, { port: server.port, usualPort, key: server.startKey, root: data.root });

  let isStopping = false;
  const stop = async (isWindowClosed: boolean): Promise<void> => {
    if (isStopping) return;
    isStopping = true;
    // A disk may hang for ever.
    setTimeout(() => process.exit(), stopLimitMs);
    withdrawHostKey(data);
    await sessions.stop();
    server.close();
    await Promise.all([window?.close(), sessions.finishWork()]);
    if (window) await tidyUp(data.windowProfile, preferences, isWindowClosed).catch(console.error);
    const ownFolders = data.isDemo ? [data.browserFolder, data.root] : [];
    for (const folder of ownFolders) rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
    process.exit();
  };
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.on(signal, () => void stop(false));

  if (!window) {
    console.log(`Open ${server.newAddress()}`);
    return;
  }
  await window.open(await server.newWindowAddress(), data.windowProfile);
  await window.untilUnused(() => sessions.isInUse);
  await stop(true);
}

/** What the demo finds on the web, without leaving the machine: addresses of a mini app and of a service for summaries. */
async function startDemoServices(): Promise<{ shop: string; summaries: string }> {
  const { ShopServer } = await import("../simulator/shop/ShopServer.ts");
  const { SummaryStandIn } = await import("../simulator/services/SummaryStandIn.ts");
  const [shop, summaries] = await Promise.all([ShopServer.start(), SummaryStandIn.start()]);
  return { shop: shop.origin, summaries: summaries.address };
}

function startSessions(
  options: HostOptions,
  data: DataDirectory,
  preferences: PreferenceStore,
  films: Films,
  frameSource: string,
  summaryUrl = "",
): SessionKeeper {
  const bearers = readBearers(process.env);
  const ownSettings = readBuildSettings(process.env);
  // The simulator asks nobody for credentials, draws its own maps and has its own fonts.
  const settings = options.simulator
    ? {
        ...ownSettings,
        apiId: 1,
        apiHash: "simulator",
        allowBuiltInCredentials: true,
        mapAttribution: "Demo",
        summaryUrl,
        emojiFontManifestUrl: ownSettings.emojiFontManifestUrl || demoEmojiFonts,
      }
    : ownSettings;
  const web = httpServices(settings, bearers);
  const services: HostServices = {
    "preferences.write": (changes) => preferences.write(changes),
    ...fileServices(new PathGuard([data.support, data.documents, data.temporary])),
    ...web,
    ...(options.simulator && demoWeb(settings, web)),
    ...channelServices(data, frameSource),
    ...externalServices(options.window),
    "films.convert": (...film) => films.convert(...film),
    "films.close": async (name) => films.close(name),
  };
  return new SessionKeeper(
    () => new LibraryProcess(data, options.simulator),
    services,
    () => ({
      preferences: preferences.snapshot(),
      settings,
      bearers: [...bearers.keys()],
      directories: { support: data.support, documents: data.documents, temporary: data.temporary },
      device: { localeName: localeName(), systemVersion: `${type()} ${release()}` },
    }),
  );
}

/**
 * Takes the first port that is free. What the browser stores and permits belongs to an origin, so the port should stay
 * the same from start to start.
 */
async function listen(
  ports: readonly number[],
  data: DataDirectory,
  sessions: SessionKeeper,
  films: Films,
  pageFolder: string,
  frameSource: string,
): Promise<HostServer> {
  let hurdle = "is taken by another program.";
  for (const port of ports) {
    try {
      return await HostServer.listen(port, pageFolder, data, sessions, films, frameSource);
    } catch (error) {
      const { code } = error as NodeJS.ErrnoException;
      if (code === "EACCES") hurdle = "is reserved for the system. Take one from 1024 on.";
      else if (code !== "EADDRINUSE") throw error;
    }
  }
  await sessions.stop();
  throw new PlainError(`Port ${ports[0]} ${hurdle}`);
}

/** Such as "de_DE"; empty when the system names no language. */
function localeName(): string {
  const { LC_ALL, LC_MESSAGES, LANG } = process.env;
  const name = (LC_ALL || LC_MESSAGES || LANG || "").split(/[.@]/)[0] ?? "";
  return name === "C" || name === "POSIX" ? "" : name;
}
