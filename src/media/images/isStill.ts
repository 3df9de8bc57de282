/** Whether what could be a moving picture never changes. Fails where the browser can't tell. */
export async function isStill(address: string, type: string): Promise<boolean> {
  const decoder = new ImageDecoder({ data: await (await fetch(address)).arrayBuffer(), type });
  try {
    await Promise.all([decoder.tracks.ready, decoder.completed]);
    return decoder.tracks.selectedTrack?.frameCount === 1;
  } finally {
    decoder.close();
  }
}
