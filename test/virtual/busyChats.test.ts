import { expect, test } from "vitest";
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../../simulator/core/make.ts";
import type { Chat } from "../../simulator/state/Chat.ts";
import { setStatus } from "../../simulator/state/members.ts";
import { fromChat, fromUser } from "../../simulator/world/message.ts";
import { senderId } from "../../src/records/senderId.ts";
import { ownChannel } from "./deeds/places.ts";
import type { Machine } from "./Machine.ts";
import { onMachine } from "./onMachine.ts";
import { ownMessages } from "./ownMessages.ts";
import { ownTexts } from "./ownTexts.ts";
import { sendAtEnd } from "./sendAtEnd.ts";
import { arrived, textOf } from "./shown.ts";
import { writeMeanwhile } from "./writeMeanwhile.ts";

async function writeAsChannel(machine: Machine, { id: chat_id }: Chat): Promise<void> {
  const message_sender_id = fromChat(machine.chat(ownChannel).id);
  const chosen = machine.run.account.td.query({
    "@type": "setChatMessageSender",
    chat_id,
    message_sender_id,
  });
  await machine.time.pass(100);
  await chosen;
}

/** On another device, while the program is closed. */
function writeAsSelf({ world }: Machine, { record }: Chat): void {
  record.message_sender_id = fromUser(world.users.me);
}

async function loseName({ world }: Machine, chat: Chat): Promise<void> {
  const own = { "@type": "chatAdministratorRights", is_anonymous: true } as const;
  const rights = make<td.chatAdministratorRights>(own);
  const status = { "@type": "chatMemberStatusAdministrator", can_be_edited: false, rights } as const;
  setStatus(world, chat, world.users.me, status);
}

interface Writer {
  readonly who: string;
  readonly title: string;
  readonly others: number;
  readonly prepare?: typeof loseName;
  readonly change?: typeof writeAsSelf;
}

const group = { title: "Slow Hikers", others: 3000 };
const writers: readonly Writer[] = [
  { who: "a member", ...group },
  { who: "somebody who writes as their channel", ...group, prepare: writeAsChannel },
  {
    who: "somebody who wrote as a channel once",
    ...group,
    prepare: writeAsChannel,
    change: writeAsSelf,
  },
  { who: "an administrator without a name", ...group, prepare: loseName },
  // All its posts have one writer.
  { who: "the owner of a channel", title: ownChannel, others: 300 },
];

test.each(writers.flatMap((writer) => [true, false].map((arrives) => ({ ...writer, arrives }))))(
  "the last word of $who is found quickly behind all that came since, and stands there once; arrived: $arrives",
  ({ title, others, prepare, change, arrives }) =>
    onMachine(async (machine) => {
      const { answers, time } = machine;
      const chat = machine.chat(title);
      await prepare?.(machine, chat);
      await sendAtEnd(machine, chat, "Last word", { arrives });
      change?.(machine, chat);
      writeMeanwhile(machine, chat, others);
      // Whoever looks for it is done before.
      answers.sendMessage = { takes: 1000 };
      await machine.start(20);
      await time.pass(10_000);
      const pages = machine.run.library.sent.filter((request) =>
        /Chat(History|Messages)$/.test(request["@type"]),
      );
      expect(pages.length).toBeLessThan(10);

      const next = machine.run.open(chat.id, { openAtLatest: true });
      await time.pass(1000);
      void next.sendFormatted("Next word", []);
      await time.pass(60_000);
      expect(ownTexts(chat)).toEqual(["Last word", "Next word"]);
    }),
);

test.each(["goes on", "is ended"])(
  "what goes out just as another device chooses a name bears the one that was seen, also if the program %s",
  (fate) =>
    onMachine(async (machine) => {
      const { time } = machine;
      await machine.end("window", 0);
      // So long the library's news take to the page.
      await machine.start(50);
      const { world } = machine;
      const chat = machine.chat("Slow Hikers");
      const model = machine.run.open(chat.id, { openAtLatest: true });
      await time.pass(5000);
      const message_sender_id = fromChat(machine.chat(ownChannel).id);
      const update = { "@type": "updateChatMessageSender", chat_id: chat.id, message_sender_id } as const;
      world.chats.change(chat, { message_sender_id }, update);
      machine.answers.sendMessage = { takes: 300 };
      machine.answers.deleteMessages = { takes: 300 };
      void model.sendFormatted("Who brings the tent?", []);
      if (fate === "is ended") {
        // What was taken back is still on its way, and so is what takes its place.
        await time.pass(250);
        await machine.end("machine", 0);
        for (const request of Object.keys(machine.answers)) delete machine.answers[request];
        await machine.start(50);
      }
      await time.pass(60_000);
      expect(ownMessages(chat).map(({ sender_id }) => senderId(sender_id))).toEqual([world.me.id]);
      if (fate === "is ended") return;
      expect(arrived(model).map(textOf)).toContain("Who brings the tent?");
      // That choice holds for what comes next.
      expect(model.identities.selected?.title).toBe(ownChannel);
    }),
);
