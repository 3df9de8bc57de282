import { expect, onTestFinished, test, vi } from "vitest";
import { mediaKeys } from "../../../../media/sound/mediaKeys.ts";
import { Camera } from "./Camera.ts";

class Recorder {
  static isTypeSupported = () => true;
  state = "inactive";
  onstop = () => {};
  start() {
    this.state = "recording";
  }
  stop() {
    this.state = "inactive";
    this.onstop();
  }
}

test("music isn't heard in a film, and goes on after it", async () => {
  vi.stubGlobal("MediaRecorder", Recorder);
  const [play, pause] = [vi.fn(), vi.fn()];
  const music = { handlers: { play, pause }, kind: "music" as const, isPlaying: () => true };
  mediaKeys.take(music);
  onTestFinished(() => mediaKeys.release(music));
  const camera = new Camera("video");
  const film = camera.record();
  expect([pause.mock.calls.length, play.mock.calls.length]).toEqual([1, 0]);
  camera.stop();
  expect((await film)?.name).toMatch(/\.mp4$/);
  expect(play).toHaveBeenCalledTimes(1);
  vi.unstubAllGlobals();
});
