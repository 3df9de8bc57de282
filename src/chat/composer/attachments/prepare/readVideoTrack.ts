import { EncodedPacketSink, Input, MATROSKA, MP4, QTFF, UrlSource, WEBM } from "mediabunny";

/** What a video's file says of its pictures, for one whose pictures the browser can't show. */
export async function readVideoTrack(
  address: string,
): Promise<{ readonly width: number; readonly height: number; readonly duration: number }> {
  const input = new Input({ source: new UrlSource(address), formats: [MP4, QTFF, MATROSKA, WEBM] });
  try {
    const track = await input.getPrimaryVideoTrack();
    // A file that broke off may tell of pictures that aren't in it.
    if (!track || !(await new EncodedPacketSink(track).getFirstPacket()))
      throw new Error("It has no pictures");
    const [width, height] = await Promise.all([track.getDisplayWidth(), track.getDisplayHeight()]);
    const seconds = (await input.getDurationFromMetadata()) ?? (await input.computeDuration());
    return { width, height, duration: Math.max(1, Math.round(seconds)) };
  } finally {
    input.dispose();
  }
}
