import type { World } from "../../../simulator/state/World.ts";
import { groupPermissions } from "../../../src/administration/management/groupPermissions.ts";
import type { Account } from "../../../src/models/Account.ts";
import { ownProfile } from "../../../src/profile/edit/ownProfile.ts";
import { scopeSettings } from "../../../src/settings/notifications/scopeSettings.ts";
import type { Choice, Walk } from "../Walk.ts";
import type { Deed } from "./Deed.ts";

/** Two things that Telegram takes together: the user switches one of them here, and somebody the other one elsewhere. */
interface Pair {
  readonly name: string;
  choose(account: Account, world: World, isOn: boolean): void;
  switchElsewhere(world: World, isOn: boolean): void;
  /** What Telegram has of both. */
  read(world: World): readonly [here: boolean, elsewhere: boolean];
}

const ownGroup = (world: World) =>
  [...world.chats.all].find(({ record }) => record.title === "Canal Street 14")!;
const scope = "notificationSettingsScopeGroupChats";

const pairs: readonly Pair[] = [
  {
    name: "permissions",
    choose: ({ td }, world, can_send_polls) =>
      groupPermissions(td, ownGroup(world).id).choose({ can_send_polls }),
    switchElsewhere(world, can_invite_users) {
      const chat = ownGroup(world);
      const permissions = { ...chat.record.permissions, can_invite_users };
      const update = { "@type": "updateChatPermissions", chat_id: chat.id, permissions } as const;
      world.chats.change(chat, { permissions }, update);
    },
    read(world) {
      const { can_send_polls, can_invite_users } = ownGroup(world).record.permissions;
      return [can_send_polls, can_invite_users];
    },
  },
  {
    name: "notifications",
    choose: ({ td }, _, show_preview) => scopeSettings(td, scope).choose({ show_preview }),
    switchElsewhere(world, disable_mention_notifications) {
      world.chats.changeScope(scope, { ...world.chats.scopes.get(scope)!, disable_mention_notifications });
    },
    read(world) {
      const { show_preview, disable_mention_notifications } = world.chats.scopes.get(scope)!;
      return [show_preview, disable_mention_notifications];
    },
  },
  {
    name: "profile",
    choose: (account, _, isOn) => ownProfile(account).name.choose({ text: isOn ? "Mara L." : "Mara" }),
    switchElsewhere: (world, isOn) => world.users.setProfile(world.users.me, { bio: isOn ? "On" : "Off" }),
    read: (world) => [world.me.last_name === "L.", world.users.profile(world.users.me).bio === "On"],
  },
];

function choose(walk: Walk): void {
  const { user } = walk.place;
  const world = walk.machine.worldOf(user);
  const pair = walk.pick(pairs);
  const isOn = walk.random() < 0.5;
  const isHere = walk.random() < 0.6;
  walk.note(`${pair.name}: ${isHere ? "here" : "elsewhere"} ${isOn ? "on" : "off"}`);
  const at = walk.time.now;
  // TDLib may just be telling Telegram both, and does it again if the line breaks.
  const mayBeGone =
    !isHere &&
    walk.choices.some(
      (one) => one.name === pair.name && one.user === user && one.isHere && at - one.at < 1000,
    );
  walk.choices.push({ name: pair.name, user, isHere, isOn, at, mayBeGone });
  if (isHere) pair.choose(walk.accountAt(walk.place), world, isOn);
  else world.account.hear(() => pair.switchElsewhere(world, isOn));
}

/** Nobody's choice is put back by the other one. */
export function judgeChoices(walk: Walk, user?: number): void {
  for (const { name, read } of pairs) {
    const [here, elsewhere] = read(walk.machine.worldOf(user));
    judgeChoice(walk, { name, user, isHere: true }, here);
    judgeChoice(walk, { name, user, isHere: false }, elsewhere);
  }
}

/** What was chosen last is so. */
export function judgeChoice(
  walk: Walk,
  { name, user, isHere }: Pick<Choice, "name" | "user" | "isHere">,
  isOn: boolean,
): void {
  const last = walk.choices.findLast(
    (choice) => choice.name === name && choice.user === user && choice.isHere === isHere,
  );
  if (last && !last.mayBeGone && last.isOn !== isOn)
    walk.fault(`${name}: what was chosen ${isHere ? "here" : "elsewhere"} was put back`);
}

export const choosing: readonly Deed[] = [{ name: "choose", often: 8, act: choose }];
