import { createRoot } from "react-dom/client";
import { reportError } from "./base/reportError.ts";
import { createHostPlatform } from "./platform/host/createHostPlatform.ts";
import { SocketTdBindings } from "./platform/host/SocketTdBindings.ts";
import { installPlatform } from "./platform/Platform.ts";
import { showStrip } from "./start/notice.ts";
import { noticeText } from "./start/noticeTexts.ts";
import { explainEnd, openSession } from "./start/session.ts";
import { TdClient } from "./tdlib/TdClient.ts";

async function start(): Promise<void> {
  const app = import("./app/App.tsx");
  const host = await openSession();
  const platform = createHostPlatform(host, (failure) =>
    showStrip(failure ? `${noticeText("unsaved")} ${failure.message}` : ""),
  );
  installPlatform(platform);
  // The way to the library ends together with the session, and the session knows why.
  void host.ended.then(explainEnd);
  TdClient.install(new TdClient(await SocketTdBindings.open(host), platform));

  const { App } = await app;
  const root = document.getElementById("root");
  if (root) createRoot(root).render(<App />);
}

start().catch(reportError);
