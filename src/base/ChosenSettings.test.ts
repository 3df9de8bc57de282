/*
 * Tests `ChosenSettings` against a fake sender whose requests stay open until the test answers
 * them. That makes it possible to choose or hold something in the middle of a request, then
 * compare what is shown with what was sent.
 */
import { expect, test } from "vitest";
import { ChosenSettings } from "./ChosenSettings.ts";
import { Deferred } from "./Deferred.ts";

const held = { photos: true, polls: true, pins: false };

function startSettings() {
  const requests: { settings: typeof held; answer: Deferred<void> }[] = [];
  const refusals: unknown[] = [];
  const settings = new ChosenSettings(
    held,
    (next) => {
      const answer = new Deferred<void>();
      requests.push({ settings: next, answer });
      return answer.promise;
    },
    (error) => refusals.push(error),
  );
  const answer = async (refusal?: string) => {
    // The last request is the open one, since the next goes out only after an answer.
    const { answer } = requests.at(-1)!;
    if (refusal) answer.reject(refusal);
    else answer.resolve();
    // A timer fires after the pending promise callbacks, so the answer is handled and any next
    // request is recorded by then.
    await new Promise((done) => setTimeout(done));
  };
  return { settings, requests, refusals, answer };
}

test("quick choices end in what was chosen last, with one request at a time", async () => {
  const { settings, requests, answer } = startSettings();
  settings.choose({ photos: false });
  settings.choose({ polls: false });
  settings.choose({ photos: true });
  settings.choose({ pins: true });
  const wanted = { photos: true, polls: false, pins: true };
  expect(settings.shown).toEqual(wanted);
  expect(requests).toHaveLength(1);
  await answer();
  expect(settings.shown).toEqual(wanted);
  await answer();
  // Photos went out as false and were chosen back meanwhile, so the second request carries true
  // again, together with the other two choices.
  expect(requests.map((request) => request.settings)).toEqual([{ ...held, photos: false }, wanted]);
  expect(settings.shown).toEqual(wanted);
});

test("a refused choice returns alone, and isn't sent again with the next one", async () => {
  const { settings, requests, refusals, answer } = startSettings();
  settings.choose({ photos: false });
  settings.choose({ polls: false });
  await answer("no");
  expect(refusals).toEqual(["no"]);
  expect(settings.shown).toEqual({ ...held, polls: false });
  expect(requests[1]!.settings).toEqual({ ...held, polls: false });
});

test("what somebody else changed meanwhile stays", async () => {
  const { settings, requests, answer } = startSettings();
  settings.choose({ photos: false });
  settings.choose({ pins: true });
  // Arrives during the first request. Its success must not put the older copy back, or polls would
  // be true again.
  settings.hold({ photos: false, polls: false, pins: false });
  await answer();
  expect(requests[1]!.settings).toEqual({ photos: false, polls: false, pins: true });
  await answer("no");
  expect(settings.shown).toEqual({ photos: false, polls: false, pins: false });
});
