// Runs the real library for the tests: it may end its process, which must not be the test's. Lives in a
// network namespace of its own, together with the server that plays Telegram there.
import koffi from "koffi";
import { NativeTdLibrary } from "../../host/tdlib/NativeTdLibrary.ts";
import type { FromChild, ToChild } from "./IsolatedLibrary.ts";
import { authKey } from "./seededAccount.ts";
import { TelegramServer } from "./telegram/TelegramServer.ts";

const library = new NativeTdLibrary();
library.onReceive(tell);
const telegram = new TelegramServer(authKey);

let created = 0;
process.on("message", (message: ToChild) => {
  if ("deliverText" in message) telegram.deliverText(...message.deliverText);
  else if ("endSessions" in message) telegram.endSessions();
  else if ("cutOff" in message) telegram.cutOff();
  else {
    while (created < message.clientId) created = library.createClientId();
    library.send(message.clientId, message.request);
  }
});
// Past the library's exit handlers, which can crash while its threads still run.
const leave = () => koffi.load(null).func("void _exit(int)")(0);
process.on("disconnect", leave);
if (!process.connected) leave();
tell({ proxyPort: await telegram.listen() });

function tell(message: FromChild): void {
  if (process.connected) process.send?.(message);
}
