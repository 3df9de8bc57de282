import type { Chat } from "../../../simulator/state/Chat.ts";
import type { World } from "../../../simulator/state/World.ts";
import { ChatFolderMembership } from "../../../src/chatInfo/folders/ChatFolderMembership.ts";
import type { Account } from "../../../src/models/Account.ts";
import type { Walk } from "../Walk.ts";
import { judgeChoice } from "./choosing.ts";
import { type Deed, nothing } from "./Deed.ts";
import { forum, largeGroup } from "./places.ts";

/** What the user switches of a chat in the list. */
interface Switch {
  readonly name: string;
  readonly title: string;
  choose(account: Account, chatId: number, isOn: boolean, world: World): Promise<unknown>;
  read(chat: Chat, world: World): boolean;
}

const topic = 3;
const folderOf = (world: World) => [...world.chats.folders.keys()][0]!;

const switches: readonly Switch[] = [
  {
    name: "pinned",
    title: largeGroup,
    choose: ({ chats }, id, isOn) => chats.switches.setPinned(id, isOn),
    read: ({ pinned }) => [...pinned.keys()].some((list) => !list.startsWith("folder")),
  },
  {
    name: "muted",
    title: largeGroup,
    choose: ({ chats }, id, isOn) => chats.switches.setMuted(id, isOn),
    read: ({ record }) => record.notification_settings.mute_for > 0,
  },
  {
    name: "archived",
    title: "City Trams",
    choose: ({ chats }, id, isOn) => chats.switches.setArchived(id, isOn),
    read: ({ home }) => home === "archive",
  },
  {
    name: "in a folder",
    title: largeGroup,
    choose: (account, id, isOn, world) =>
      ChatFolderMembership.of(account, id).setMember(folderOf(world), isOn),
    read: (chat, world) => world.chats.isIn(chat, `folder:${folderOf(world)}`),
  },
  {
    name: "topic muted",
    title: forum,
    choose: ({ topics }, id, isOn) => topics.of(id).setMuted(topic, isOn),
    read: ({ topics }) => topics.get(topic)!.notification_settings.mute_for > 0,
  },
  {
    name: "topic pinned",
    title: forum,
    choose: ({ topics }, id, isOn) => topics.of(id).setPinned(topic, isOn),
    read: ({ topics }) => topics.get(topic)!.is_pinned,
  },
];

function flip(walk: Walk): void {
  const { machine, place, time } = walk;
  const { user } = place;
  const { name, title, choose } = walk.pick(switches);
  const isOn = walk.random() < 0.5;
  walk.note(`${name}: ${isOn ? "on" : "off"}`);
  walk.choices.push({ name, user, isHere: true, isOn, at: time.now, mayBeGone: false });
  choose(walk.accountAt(place), walk.chatAt({ title, user }).id, isOn, machine.worldOf(user)).catch(nothing);
}

export function judgeSwitches(walk: Walk, user?: number): void {
  const world = walk.machine.worldOf(user);
  for (const { name, title, read } of switches)
    judgeChoice(walk, { name, user, isHere: true }, read(walk.chatAt({ title, user }), world));
}

export const switching: readonly Deed[] = [{ name: "switch", often: 8, act: flip }];
