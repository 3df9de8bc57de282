import { Deferred } from "./base/Deferred.ts";
import { reportError } from "./base/reportError.ts";
import { delay } from "./base/timing.ts";
import { createHostPlatform } from "./platform/host/createHostPlatform.ts";
import { SocketTdBindings } from "./platform/host/SocketTdBindings.ts";
import { installPlatform } from "./platform/Platform.ts";
import { showStrip } from "./start/notice.ts";
import { noticeText } from "./start/noticeTexts.ts";
import { explainEnd, openSession } from "./start/session.ts";
import { TdClient } from "./tdlib/TdClient.ts";

const sessionEndsWithinMs = 500;

async function start(): Promise<void> {
  const app = import("./app/startApp.tsx");
  const host = await openSession();
  const platform = createHostPlatform(host, (failure) =>
    showStrip(failure ? `${noticeText("unsaved")} ${failure.message}` : ""),
  );
  installPlatform(platform);
  const lost = new Deferred<"broken">();
  void Promise.race([host.ended, lost.promise]).then(explainEnd);
  const client = new TdClient(await SocketTdBindings.open(host), platform);
  TdClient.install(client);
  // Mostly the session ends with it, and says why a moment later.
  void client.lost.then(() => delay(sessionEndsWithinMs)).then(() => lost.resolve("broken"));

  const { startApp } = await app;
  await startApp(document.getElementById("root")!);
}

start().catch(reportError);
