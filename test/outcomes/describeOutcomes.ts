import { afterAll, afterEach, beforeAll } from "vitest";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { Others } from "../telegram/Others.ts";
import { type End, TwoEnds } from "../telegram/program/TwoEnds.ts";
import type { ServerChat } from "../telegram/world/ServerChat.ts";

const groupId = 601;

interface Given {
  readonly ana: End;
  readonly ben: End;
  /** "Picnic", to which both belong, as Ana's account has it. */
  readonly group: ServerChat;
  /** Ana's chat with Ben. */
  readonly chat: ServerChat;
  /** Ana writes it on another device. */
  readonly write: (chat: ServerChat, ...message: SayParameters) => ReturnType<Others["say"]>;
}

type SayParameters = Parameters<Others["say"]> extends [unknown, unknown, ...infer Rest] ? Rest : never;

/**
 * Features as their user meets them: each is used once, calmly, with real content, and only what comes out of it is looked
 * at. Ana and Ben sit before programs of their own, over the real library. What counts is what Ben gets of Ana's deeds,
 * the file that another program opens (`program.opened`), and what a service in the web is sent (`program.web`).
 */
export function describeOutcomes(name: string, tests: (given: Given) => void): void {
  describeLibrary(name, () => {
    const { ana, ben } = new TwoEnds();
    const members = [ana.account.me, ben.account.me];
    const group = ana.account.openChat("channel", groupId, { title: "Picnic", isMegagroup: true }, members);
    const chat = ana.account.openChat("user", ben.account.me);
    const elsewhere = new Others(ana.account);
    const write: Given["write"] = (place, ...message) => elsewhere.say(place, ana.account.me, ...message);
    for (const place of [group, chat]) write(place, "Hello Ben");
    tests({ ana, ben, group, chat, write });
    // After what the tests prepare.
    beforeAll(async () => {
      await Promise.all([ana.program.start(), ben.program.start()]);
    });
    // A test that failed in a tunnel doesn't leave the others there.
    afterEach(() => {
      for (const { telegram } of [ana, ben]) telegram.line.recover();
    });
    afterAll(() => Promise.all([ana.program.stop(), ben.program.stop()]));
  });
}
