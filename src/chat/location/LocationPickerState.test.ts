import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import type { HttpResponse } from "../../platform/Platform.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { LocationPickerState } from "./LocationPickerState.ts";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const answers: Deferred<HttpResponse>[] = [];
const http = () => {
  const answer = new Deferred<HttpResponse>();
  answers.push(answer);
  return answer.promise;
};
const answer = (index: number, name: string) =>
  answers[index]!.resolve({
    status: 200,
    bytes: new TextEncoder().encode(JSON.stringify({ display_name: name })),
  });

it("asks once the map rests, and lets a late answer name no other location than the pin's", async () => {
  const state = new LocationPickerState({ latitude: 1, longitude: 1 }, createTestPlatform({ http }));
  void state.findAddress();
  for (let step = 0; step < 5; step++) {
    state.move({ latitude: 1, longitude: step });
    await vi.advanceTimersByTimeAsync(500);
  }
  expect(answers).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(150);
  expect(answers).toHaveLength(2);
  answer(1, "New");
  await vi.advanceTimersByTimeAsync(1);
  answer(0, "Old");
  await vi.advanceTimersByTimeAsync(1);
  expect(state).toMatchObject({ address: "New", isLoading: false });

  state.jump({ latitude: 2, longitude: 2 });
  expect(state.address).toBe("New");
  answers[2]!.reject(new Error("No network"));
  await vi.advanceTimersByTimeAsync(1);
  expect(state).toMatchObject({ address: "", isLoading: false, hasFailed: true });

  state.move({ latitude: 3, longitude: 3 });
  state.dispose();
  await vi.advanceTimersByTimeAsync(1000);
  expect(answers).toHaveLength(3);
});
