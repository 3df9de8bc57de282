/*
 * Connects to the host, installs the platform, runs the given measurement and writes its outcome
 * as JSON into the temporary directory. The platform is installed before the measurement is
 * called, so modules that it imports then can use it. The client is handed over unstarted.
 */
import { createHostPlatform } from "../../../src/platform/host/createHostPlatform.ts";
import { HostConnection } from "../../../src/platform/host/HostConnection.ts";
import { SocketTdBindings } from "../../../src/platform/host/SocketTdBindings.ts";
import { installPlatform } from "../../../src/platform/Platform.ts";
import { TdClient } from "../../../src/tdlib/TdClient.ts";

/** Runs a measurement on the program's own client, and leaves what it found for `measureInPage`. */
export async function report(measure: (client: TdClient) => Promise<unknown>): Promise<void> {
  const host = await HostConnection.open({ takeOver: false });
  const platform = createHostPlatform(host, () => {});
  installPlatform(platform);
  // Opening the library and measuring share the last handler, so a failure of either is written as
  // `error` text in place of a `value`.
  const result = await SocketTdBindings.open(host)
    .then((library) => measure(new TdClient(library, platform)))
    .then(
      (value) => ({ value }),
      (error) => ({ error: String(error) }),
    );
  await platform.files.write(`${platform.files.temporaryDirectory}/result.json`, JSON.stringify(result));
}
