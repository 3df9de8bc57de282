import { platform, type TakeInOptions } from "../../../../platform/Platform.ts";

/** A file of which nothing comes for so long holds up nobody else … */
const stillMs = 4000;
/** … and then isn't waited for any more. */
const lostMs = 30_000;

/** The browser has few connections to the host, and views need them too. */
let line: Promise<unknown> = Promise.resolve();

/** Copies a file to the host once those before it are there. Its drive may have gone away, and never answer. */
export async function takeInLine(
  source: Blob,
  name: string,
  { onProgress, signal }: Required<TakeInOptions>,
): Promise<string> {
  const lost = new AbortController();
  const passed = Promise.withResolvers<void>();
  const turn = line;
  line = turn.then(() => passed.promise);
  let timers: readonly ReturnType<typeof setTimeout>[] = [];
  const rest = () => timers.forEach(clearTimeout);
  const watch = () => {
    rest();
    timers = [
      setTimeout(passed.resolve, stillMs),
      setTimeout(() => lost.abort(new Error(`Nothing comes of "${name}"`)), lostMs),
    ];
  };
  try {
    await turn;
    signal.throwIfAborted();
    watch();
    return await platform().files.takeIn(source, name, {
      onProgress: (fraction) => {
        if (fraction < 1) watch();
        else rest();
        onProgress(fraction);
      },
      signal: AbortSignal.any([signal, lost.signal]),
    });
  } finally {
    rest();
    passed.resolve();
  }
}
