// Runs the real library for the tests: it may end its process, which must not be the test's.
import koffi from "koffi";
import { NativeTdLibrary } from "../../host/tdlib/NativeTdLibrary.ts";
import type { ToChild } from "./IsolatedLibrary.ts";

const library = new NativeTdLibrary();
library.onReceive(tell);

let created = 0;
process.on("message", ({ clientId, request }: ToChild) => {
  while (created < clientId) created = library.createClientId();
  library.send(clientId, request);
});
// Past the library's exit handlers, which can crash while its threads still run.
const leave = () => koffi.load(null).func("void _exit(int)")(0);
process.on("disconnect", leave);
if (!process.connected) leave();
tell("");

function tell(text: string): void {
  if (process.connected) process.send?.(text);
}
