import { afterAll, beforeAll, expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { smallTown } from "../smallTown.ts";
import type { Somebody } from "./Somebody.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

describeLibrary("the whole program over the real library", () => {
  const town = smallTown();
  let program: TelegramProgram;
  let mia: Somebody;

  beforeAll(async () => {
    program = await TelegramProgram.open(town.telegram);
    mia = await program.start();
  });
  afterAll(() => program.stop());

  it("sends and receives", async () => {
    const { ana, others } = town;
    await mia.open("Ana Lima");
    await mia.bubble("Line 5").waitFor();
    await mia.send("Are you there?");
    await expect.poll(() => ana.newest?.text).toBe("Are you there?");
    others.say(ana, ana.id, "Always");
    await mia.bubble("Always").waitFor();
  });
});
