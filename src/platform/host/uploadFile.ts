import type { TakeInOptions } from "../Platform.ts";

/** So long after its page gave up a file of which nothing came, nothing of it will. */
const silenceMs = 1000;

/** Copies a file to the host, straight from the disk however large it is. `fetch` wouldn't tell how far it is. */
export function uploadFile(content: Blob, name: string, options: TakeInOptions = {}): Promise<string> {
  const { onProgress, signal } = options;
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    // Once all of it is on its way, the host may have it: only its answer tells the path of what is to be deleted.
    let isPartial = false;
    let hasLeft = false;
    const abort = () => {
      if (isPartial) request.abort();
      // It may lie on a drive that never answers.
      else if (!hasLeft) setTimeout(() => hasLeft || request.abort(), silenceMs);
    };
    request.upload.onprogress = ({ loaded, total }) => {
      hasLeft = true;
      isPartial = loaded < total;
      if (signal?.aborted) abort();
      else onProgress?.(total > 0 ? loaded / total : 1);
    };
    request.onload = () => {
      if (request.status === 201) resolve(request.responseText);
      else reject(new Error(request.responseText));
    };
    // Also when the file was changed or deleted since it was picked.
    request.onerror = () => reject(new Error(`Could not read "${name}"`));
    request.onabort = () => reject(signal?.reason);
    request.onloadend = () => signal?.removeEventListener("abort", abort);
    signal?.throwIfAborted();
    signal?.addEventListener("abort", abort);
    request.open("PUT", `upload/${encodeURIComponent(name)}`);
    request.send(content);
  });
}
