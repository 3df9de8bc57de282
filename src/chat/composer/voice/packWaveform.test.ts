import { expect, it } from "vitest";
import { packWaveform } from "./packWaveform.ts";

/** As players read it: five bits each, the lowest first, running on from byte to byte. */
function steps(waveform: string): number[] {
  const bits = [...atob(waveform)].flatMap((byte) =>
    Array.from({ length: 8 }, (_, bit) => (byte.charCodeAt(0) >> bit) & 1),
  );
  return Array.from({ length: 100 }, (_, at) =>
    bits.slice(at * 5, at * 5 + 5).reduce((value, bit, index) => value + bit * 2 ** index, 0),
  );
}

const rising = (count: number) => Array.from({ length: count }, (_, index) => (index + 1) / count / 4);

it.each([
  ["a second", 100],
  ["a moment", 55],
  ["a minute", 6000],
])("%s that grows louder fills the whole height from left to right", (_, count) => {
  const drawn = steps(packWaveform(rising(count)));
  expect(drawn).toEqual(drawn.toSorted((a, b) => a - b));
  expect([drawn[0]! < 2, drawn[49]! > 13 && drawn[49]! < 18, drawn[99]]).toEqual([true, true, 31]);
});

it("one loud moment stays visible, and silence is flat", () => {
  const knock = Array.from({ length: 6000 }, (_, index) => (index === 3000 ? 0.5 : 0));
  expect(steps(packWaveform(knock)).flatMap((step, index) => (step > 0 ? [[index, step]] : []))).toEqual([
    [50, 31],
  ]);
  expect(new Set(steps(packWaveform([0, 0, 0])))).toEqual(new Set([0]));
});
