import { Administration } from "../world/Administration.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { silence } from "../world/ServerMember.ts";
import type { Action } from "./Action.ts";
import { patienceFor } from "./patienceFor.ts";
import type { WritingWalk } from "./WritingWalk.ts";

/** What keeps the user from writing in a large group. */
export interface Barrier {
  readonly chat: ServerChat;
  /** They may write nothing at all; else they have to wait between their messages. */
  readonly isSilence: boolean;
  /** They don't belong to it any more, and may not even see it. */
  readonly isRemoval?: boolean;
  readonly end: () => void;
}

export const barriers: readonly Action<WritingWalk>[] = [
  {
    name: "may not write there any more",
    often: 4,
    // Nobody can tell which of several pictures were refused.
    when: ({ here, barrier, written, town }) =>
      here?.chat.kind === "channel" &&
      !barrier &&
      town.places.every((place) => place.chat !== here.chat || written.haveArrived("files", place)),
    act: async (walk) => {
      const { field } = walk.mia;
      // Another page may still be on its way out.
      await field.waitFor({ timeout: patienceFor(5000) });
      const { account, writers } = walk.town;
      const { chat } = walk.here!;
      const by = new Administration(account, chat, writers[0]!);
      const tell = (updates: ReturnType<Administration["join"]>) => {
        for (const update of updates) account.tellLoosely(update);
      };
      const seconds = walk.pick([undefined, 2, 10]);
      if (seconds === undefined) tell(by.restrict(chat.me, silence));
      else tell(by.slowDown(seconds));
      const end = () => tell(seconds === undefined ? by.restrict(chat.me, undefined) : by.slowDown(0));
      walk.barrier = { chat, isSilence: seconds === undefined, end };
      // What is typed into a field that goes is nobody's fault.
      if (seconds === undefined && !walk.night)
        await field.waitFor({ state: "hidden", timeout: patienceFor(10_000) });
      return seconds === undefined ? "at all" : `for ${seconds} seconds after each message`;
    },
  },
  {
    name: "is removed from the group",
    often: 3,
    when: ({ here, barrier, written, places }) =>
      here !== null &&
      here.chat.kind !== "user" &&
      !barrier &&
      places.every((place) => place.chat !== here.chat || written.haveArrived("files", place)),
    act: (walk) => {
      const { town, chat, name } = walk.here!;
      const { others, writers } = town;
      others.manage(chat, writers[0]!, (founder) => founder.remove(chat.me));
      // TDLib takes all of it for read then.
      walk.read.finish({ chat });
      const end = () => others.manage(chat, writers[0]!, (founder) => founder.add(chat.me));
      walk.barrier = { chat, isSilence: true, isRemoval: true, end };
      walk.here = null;
      return name;
    },
  },
  {
    name: "may write there again",
    often: 8,
    when: ({ barrier }) => barrier !== null,
    act: (walk) => {
      walk.barrier!.end();
      walk.barrier = null;
      return undefined;
    },
  },
];
