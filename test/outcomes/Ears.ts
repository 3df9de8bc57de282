import type { Page } from "playwright-core";

/** An element of the page that sounds, or has sounded. */
export interface Heard {
  /** The last part of its address; empty for a call. */
  readonly name: string;
  readonly isPlaying: boolean;
  readonly seconds: number;
  readonly speed: number;
  readonly volume: number;
  /** The output that it goes to; the usual one has no name. */
  readonly output: string;
}

declare const sounds: HTMLMediaElement[];

/** What comes out of a page's loudspeakers, read from the elements themselves. */
export class Ears {
  private constructor(private readonly page: Page) {}

  /** Hears all that begins to play from now on. */
  static async at(page: Page): Promise<Ears> {
    await page.evaluate(() => {
      if ("sounds" in window) return;
      const all: HTMLMediaElement[] = [];
      Object.assign(window, { sounds: all });
      const { play } = HTMLMediaElement.prototype;
      HTMLMediaElement.prototype.play = function () {
        if (!all.includes(this)) all.push(this);
        return play.call(this);
      };
    });
    return new Ears(page);
  }

  /** The latest last. */
  all(): Promise<Heard[]> {
    return this.page.evaluate(() =>
      sounds.map((sound) => ({
        name: sound.srcObject ? "" : decodeURIComponent(sound.currentSrc.split("/").at(-1)!),
        isPlaying: !sound.paused && !sound.ended && (sound.srcObject !== null || sound.currentSrc !== ""),
        seconds: sound.currentTime,
        speed: sound.playbackRate,
        volume: sound.muted ? 0 : sound.volume,
        output: (sound as HTMLMediaElement & { readonly sinkId: string }).sinkId,
      })),
    );
  }

  async playing(): Promise<Heard[]> {
    return (await this.all()).filter(({ isPlaying }) => isPlaying);
  }

  /** The only thing that plays; undefined if it is silent, or if there are several. */
  async only(): Promise<Heard | undefined> {
    const playing = await this.playing();
    return playing.length === 1 ? playing[0] : undefined;
  }

  /** What plays comes to its end at once. */
  async toEnd(): Promise<void> {
    await this.page.waitForFunction(() => {
      const sound = sounds.findLast(({ paused, duration }) => !paused && Number.isFinite(duration));
      if (sound) sound.currentTime = sound.duration - 0.2;
      return sound !== undefined;
    });
  }

  /** How loud the other side of a call gets within a second and a half: the microphone of the tests beeps once a second. */
  voice(): Promise<number> {
    return this.page.evaluate(async () => {
      const { srcObject } = sounds.findLast((sound) => sound.srcObject) ?? {};
      if (!(srcObject instanceof MediaStream) || srcObject.getAudioTracks().length === 0) return 0;
      const context = new AudioContext();
      const analyser = context.createAnalyser();
      context.createMediaStreamSource(srcObject).connect(analyser);
      const samples = new Float32Array(analyser.fftSize);
      let loudest = 0;
      const end = performance.now() + 1500;
      while (performance.now() < end) {
        analyser.getFloatTimeDomainData(samples);
        loudest = Math.max(loudest, ...samples.map(Math.abs));
        await new Promise((resolve) => setTimeout(resolve, 20));
      }
      await context.close();
      return loudest;
    });
  }
}
