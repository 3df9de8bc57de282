import { ownMessages } from "../ownMessages.ts";
import type { Walk } from "../Walk.ts";
import { textIn } from "../Words.ts";
import type { Deed } from "./Deed.ts";
import { titles } from "./places.ts";

const user = 1;
/** Until everything of an account is gone. */
const leavingMs = 15_000;

/** The second user logs out while the first one goes on. Only what Telegram has is still theirs then. */
function logOut(walk: Walk): void {
  const { machine, place, time } = walk;
  const { users } = machine.run;
  if (!users.has(user)) return;
  walk.note("the second user logs out");
  const all = titles.flatMap((title) => machine.chats(title, user)).flatMap(ownMessages);
  const arrived = all.filter(({ sending_state }) => !sending_state).map(textIn);
  for (const word of walk.words) {
    if (word.place.user !== user) continue;
    word.takenBackAt = undefined;
    word.mayBeGone ||= !arrived.join().includes(word.text);
  }
  for (const choice of walk.choices) if (choice.user === user) choice.mayBeGone = true;
  for (const title of titles) walk.forgetNumbers({ title, user });
  for (const own of walk.allPlaces) if (own.user === user) walk.answers.forget(own);
  walk.loggedOutAt = time.now;
  if (place.user === user) walk.close();
  users.logOutSecond();
}

export async function signIn(walk: Walk): Promise<void> {
  const { machine, time } = walk;
  const { users } = machine.run;
  const isAway = machine.users > 1 && !users.has(user) && time.now - walk.loggedOutAt > leavingMs;
  if (!isAway || machine.isOffline) return;
  judgeLeftovers(walk);
  walk.note("the second user signs in");
  walk.close();
  // Their new library has nothing of what was on its way.
  for (const { messages, scheduled } of machine.worldOf(user).chats.all)
    for (const { id, sending_state } of [...messages.written, ...scheduled.values()])
      if (sending_state && !scheduled.delete(id)) messages.remove(id);
  await users.signInSecond();
}

/** Nothing is left on the disk of accounts that aren't there any more. */
export function judgeLeftovers(walk: Walk): void {
  const { disk, run } = walk.machine;
  for (const key of disk.keys()) {
    const slot = /^account\.(\d+)\./.exec(key)?.[1];
    if (slot !== undefined && !run.users.slots.includes(Number(slot))) walk.fault(`Left behind: ${key}`);
  }
}

export const accounts: readonly Deed[] = [
  { name: "secondUser", often: 2, act: logOut },
  { name: "secondUser", often: 4, act: signIn },
];
