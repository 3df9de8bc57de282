/*
 * Encodes a microphone track as Opus in an Ogg container held in memory, and measures it on the
 * way. Once started, encoded samples pass through hear, which collects a peak for each and adds up
 * the length. At the end, finish closes the container and makes a voice note from the bytes and
 * both measurements; cancel drops the recording instead.
 */
import {
  type AudioSample,
  BufferTarget,
  MediaStreamAudioTrackSource,
  OggOutputFormat,
  Output,
} from "mediabunny";
import { packWaveform } from "./packWaveform.ts";

const bitrate = 32_000;

export interface VoiceNote {
  /** Ogg/Opus. */
  readonly bytes: Uint8Array<ArrayBuffer>;
  /** In whole seconds. */
  readonly duration: number;
  readonly waveform: string;
}

interface RecordingEvents {
  /** More was heard: how many seconds by now. */
  readonly onSound: (seconds: number) => void;
  readonly onFailure: (error: unknown) => void;
}

/** What a microphone hears, as Ogg/Opus: the form that Telegram's programs play as a voice note. */
export class OggRecording {
  private readonly peaks: number[] = [];
  private seconds = 0;
  private readonly target = new BufferTarget();
  private readonly output = new Output({ format: new OggOutputFormat(), target: this.target });

  constructor(
    track: MediaStreamAudioTrack,
    private readonly events: RecordingEvents,
  ) {
    const source = new MediaStreamAudioTrackSource(track, {
      codec: "opus",
      bitrate,
      onEncodedSample: (sample) => this.hear(sample),
    });
    source.errorPromise.catch(events.onFailure);
    this.output.addAudioTrack(source);
  }

  start(): Promise<void> {
    return this.output.start();
  }

  cancel(): void {
    void this.output.cancel().catch(() => {});
  }

  /** Undefined when nothing was heard. */
  async finish(): Promise<VoiceNote | undefined> {
    // The target has its buffer only after this, so the wait must come before the reading.
    await this.output.finalize();
    const { buffer } = this.target;
    if (!buffer?.byteLength) return undefined;
    // The length is rounded but never below 1: 0.3 seconds give 1, 2.6 give 3.
    return {
      bytes: new Uint8Array(buffer),
      duration: Math.max(1, Math.round(this.seconds)),
      waveform: packWaveform(this.peaks),
    };
  }

  /**
   * Keeps one peak per sample, the largest distance from zero in the first channel: -0.6 and 0.4
   * give 0.6.
   */
  private hear(sample: AudioSample): void {
    const values = new Float32Array(sample.numberOfFrames);
    sample.copyTo(values, { planeIndex: 0, format: "f32-planar" });
    let peak = 0;
    for (const value of values) peak = Math.max(peak, Math.abs(value));
    this.peaks.push(peak);
    this.seconds += sample.duration;
    this.events.onSound(this.seconds);
  }
}
