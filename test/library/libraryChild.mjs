// Runs the real library for the tests: it may end its process, which must not be the test's. Started in
// a network namespace of its own. Plain JavaScript, so that no build has to come first.
import { fileURLToPath } from "node:url";
import koffi from "koffi";
import { runnerImport } from "vite";

const source = fileURLToPath(new URL("../../host/tdlib/NativeTdLibrary.ts", import.meta.url));
const { module } = await runnerImport(source, { configFile: false, logLevel: "error" });
const library = new module.NativeTdLibrary();
library.execute('{"@type":"setLogVerbosityLevel","new_verbosity_level":1}');
library.onReceive((text) => {
  if (process.connected) process.send(text);
});

let created = 0;
process.on("message", ({ clientId, request }) => {
  while (created < clientId) created = library.createClientId();
  library.send(clientId, request);
});
// Past the library's exit handlers, which can crash while its threads still run.
process.on("disconnect", () => koffi.load(null).func("void _exit(int)")(0));
process.send("");
