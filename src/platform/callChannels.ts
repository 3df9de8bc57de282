/*
 * Turns property access into calls: `channels["a"].b(args)` becomes `invoke("a", "b", args)`,
 * without a list of channels or methods.
 */
import type { NativeChannels } from "../../protocol/NativeChannels.ts";

type Invoke = (channel: string, method: string, args: unknown) => Promise<unknown>;

/** Channels that pass every call on. */
export function callChannels(invoke: Invoke): NativeChannels {
  const methodsOf = (channel: string) =>
    new Proxy({}, { get: (_, method: string) => (args: unknown) => invoke(channel, method, args) });
  // The cast is needed because the proxy's target is empty; names are checked by the compiler
  // alone.
  return new Proxy({}, { get: (_, channel: string) => methodsOf(channel) }) as NativeChannels;
}
