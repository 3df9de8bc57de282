import { Deferred } from "./base/Deferred.ts";
import { reportError } from "./base/reportError.ts";
import { delay } from "./base/timing.ts";
import { createHostPlatform } from "./platform/host/createHostPlatform.ts";
import { SocketTdBindings } from "./platform/host/SocketTdBindings.ts";
import { installPlatform } from "./platform/Platform.ts";
import { showStrip } from "./start/notice.ts";
import { noticeText } from "./start/noticeText.ts";
import { explainEnd, openSession } from "./start/session.ts";
import { TdClient } from "./tdlib/TdClient.ts";

const sessionEndsWithinMs = 500;
const lost = new Deferred<"broken">();

/** Mostly the session ends too, and says why a moment later. */
function giveUp(): void {
  void delay(sessionEndsWithinMs).then(() => lost.resolve("broken"));
}

async function start(): Promise<void> {
  const app = import("./app/startApp.tsx");
  const host = await openSession();
  const platform = createHostPlatform(host, (failure) => showStrip(failure ? noticeText("unsaved") : ""));
  installPlatform(platform);
  void Promise.race([host.ended, lost.promise]).then(explainEnd);
  const client = new TdClient(await SocketTdBindings.open(host), platform);
  void client.lost.then(giveUp);

  const { startApp } = await app;
  await startApp(document.getElementById("root")!, client);
}

start().catch((error) => {
  reportError(error);
  giveUp();
});
