import { sample } from "../../../simulator/media/sample.ts";
import { SeededWalk } from "../../support/SeededWalk.ts";
import { type End, TwoEnds } from "../program/TwoEnds.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ShownMessage } from "./shownPage.ts";
import { Talker } from "./Talker.ts";

const groupId = 601;

/** Two people write, change and delete in the same chats, often at once, while their lines break. */
export class TalkingWalk extends SeededWalk {
  private readonly ends = new TwoEnds();
  talkers: readonly Talker[] = [];

  async start(): Promise<void> {
    const { ana, ben } = this.ends;
    const picture = Buffer.from(await sample("photos/cake-0.jpg").read());
    const members = [ana.account.me, ben.account.me];
    const group = { title: "Picnic", isMegagroup: true };
    const ofAna = [
      ana.account.openChat("user", ben.account.me),
      ana.account.openChat("channel", groupId, group, members),
    ];
    const talkerOf = (end: End, name: string, index: number, chats: readonly ServerChat[]) =>
      new Talker(this.seed * 2 + index, end, name, this.log, chats, picture);
    const first = talkerOf(ana, "Ana", 0, ofAna);
    for (const chat of ofAna)
      for (let number = 0; number < 30; number++)
        ana.account.recordNew(chat, ana.account.addMessage(chat, ana.account.me, first.newWords()));
    const ofBen = [ben.account.openChat("user", ana.account.me), ben.account.openChat("channel", groupId)];
    for (const chat of ofBen) chat.readInbox = chat.newest!.id;
    for (const chat of ofAna) chat.readOutbox = chat.newest!.id;
    this.talkers = [first, talkerOf(ben, "Ben", 1, ofBen)];
    await Promise.all([ana.program.start(), ben.program.start()]);
  }

  async step(): Promise<void> {
    if (this.random() < 0.5) await Promise.all(this.talkers.map((one) => one.step()));
    else await this.pick(this.talkers).step();
  }

  /** Both read everything. Gives where their screens don't tell the same. */
  async rest(): Promise<readonly string[]> {
    this.note("both rest");
    await Promise.all(this.talkers.map((one) => one.comeBack()));
    const found: string[] = [];
    for (const index of this.talkers[0]!.chats.keys()) {
      await Promise.all(this.talkers.map((one) => one.goToNewest(one.chats[index]!)));
      found.push(...(await Promise.all(this.talkers.map((one) => one.compare()))).flat());
      const [ana, ben] = await Promise.all(this.talkers.map(async (one) => (await one.shown()).messages));
      const [seenByAna, seenByBen] = [commonTo(ana!, ben!), commonTo(ben!, ana!)];
      if (seenByAna !== seenByBen) found.push(`Ana sees ${seenByAna}, and Ben ${seenByBen}`);
    }
    return found;
  }

  async stop(): Promise<void> {
    await Promise.all(this.talkers.map(({ end }) => end.program.stop()));
  }
}

/** What one of them sees of the messages that both have: some were deleted only for one. */
function commonTo(own: readonly ShownMessage[], others: readonly ShownMessage[]): string {
  const known = new Set(others.map(({ words }) => words));
  return own
    .filter(({ words }) => words && known.has(words))
    .map(({ words, marks }) =>
      [words, ...marks.filter((mark) => !/^(read|sent)$/.test(mark)).sort()].join(" "),
    )
    .join(", ");
}
