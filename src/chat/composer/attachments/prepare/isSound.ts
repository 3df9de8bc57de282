import { ALL_FORMATS, Input, UrlSource } from "mediabunny";

/** Whether there is something to hear in a file, and nothing to see. */
export async function isSound(address: string): Promise<boolean> {
  const input = new Input({ source: new UrlSource(address), formats: ALL_FORMATS });
  try {
    return (await input.getPrimaryAudioTrack()) !== null && (await input.getPrimaryVideoTrack()) === null;
  } catch {
    return hasOldSound(address);
  } finally {
    input.dispose();
  }
}

/** Phones once recorded in it. */
async function hasOldSound(address: string): Promise<boolean> {
  const content = await (await fetch(address)).blob();
  return (await content.slice(0, 5).text()) === "#!AMR";
}
