/*
 * Connects to the host with `takeOver` set and returns a client that is already started. The
 * platform isn't installed globally and sign-in isn't awaited, so callers can't count on either.
 */
import { createHostPlatform } from "../../../src/platform/host/createHostPlatform.ts";
import { HostConnection } from "../../../src/platform/host/HostConnection.ts";
import { SocketTdBindings } from "../../../src/platform/host/SocketTdBindings.ts";
import { TdClient } from "../../../src/tdlib/TdClient.ts";

/** The program's way to the library, without its views. */
export async function openClient(): Promise<TdClient> {
  const host = await HostConnection.open({ takeOver: true });
  const client = new TdClient(
    await SocketTdBindings.open(host),
    createHostPlatform(host, () => {}),
  );
  await client.start();
  return client;
}
