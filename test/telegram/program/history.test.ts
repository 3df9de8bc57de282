import { expect, it } from "vitest";
import type { ServerChat } from "../world/ServerChat.ts";
import { describeProgram } from "./describeProgram.ts";

const longAgo = 1_700_000_000;

describeProgram("a long history over the real library", (given) => {
  const { mia, program, account, others, ana, club, telegram } = given;
  // The library hears of the club before it has it in its list, and then loses all but its last message.
  account.addMessage(ana, ana.id, "Look", {
    forwarded: { _: "messageFwdHeader", from_id: club.peer, date: longAgo, channel_post: 5 },
  });
  ana.folder = 1;
  account.rules.push({ method: "updates.getChannelDifference", times: 1, waitMs: 250 });
  // What lies before the pinned message is all that it tells later.
  club.messages[9]!.isPinned = true;

  /** The numbers of the messages that are drawn; none is ever missing between two of them. */
  async function drawn(): Promise<number[]> {
    const numbers = (await mia.texts()).map((text) =>
      Number(/(\d+)(?:\D*)$/.exec(text.split(", ").at(-1)!)![1]),
    );
    expect(numbers).toEqual(numbers.map((_, index) => numbers[0]! + index));
    return numbers;
  }

  async function read(pixels: number, isThere: (numbers: readonly number[]) => boolean): Promise<void> {
    while (!isThere(await drawn())) await mia.scroll(pixels);
  }

  const toFirst = () => read(-2500, (numbers) => numbers[0] === 1);
  const toLast = (chat: ServerChat) => read(2500, (numbers) => numbers.at(-1) === chat.messages.length);

  it("is whole from the last message to the first, in this run and the next", async () => {
    await mia.open("Big club");
    await toFirst();
    await program.end();
    await program.start();
    await mia.open("Big club");
    await toFirst();
  });

  it("goes on without a gap after a pause in which much was written", async () => {
    await toLast(club);
    const pause = telegram.line.breakDown();
    for (let count = 0; count < 150; count++)
      others.say(club, ana.id, `Big club ${club.messages.length + 1}`);
    pause.end();
    await toLast(club);
  });
});
