/*
 * Sends a seeded walk through the forms of one page, and passes when it brings back no faults.
 * Without ZELK_FORMS it gets the seed 1, 12 rounds and a deadline 20 seconds away.
 */
import { expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import { FormWalk } from "./FormWalk.ts";

/** `ZELK_FORMS=7:300 npx vitest run test/forms` fills in 300 forms with the seed 7. */
const [ownSeed, rounds = 12] = (process.env.ZELK_FORMS ?? "").split(":").filter(Boolean).map(Number);
/**
 * A seed of one's own lifts the deadline, so that 300 rounds aren't cut short by it.
 */
const limitMs = ownSeed === undefined ? 20_000 : Number.POSITIVE_INFINITY;

it("whoever is interrupted in the middle of a form finds it as it was, and nothing is made of it unasked", {
  timeout: 60_000 + rounds * 20_000,
}, async () => {
  const page = await openTestPage("test/chats/program.html", { locale: "en", reducedMotion: "reduce" });
  const preferences = { "translation.enabled": true, "translation.provider": "libre_translate" };
  const walk = await FormWalk.start(page, ownSeed ?? 1, {
    preferences,
    simulator: {
      answers: {},
      isPremium: true,
      history: 300,
      storm: { updates: 3, kinds: ["updateNewMessage"] },
    },
  });
  const faults = await walk.walk(rounds, Date.now() + limitMs);
  expect(faults, `Seed ${ownSeed}:\n${walk.log.join("\n")}\n`).toEqual([]);
});
