/*
 * Drives OpenAccounts through a test client with two slots. Updates are pushed to one client by
 * its id, the shown slot is switched, and the active account is compared by identity with one held
 * from before.
 */
import { expect, test } from "vitest";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { openTestAccounts } from "../testing/openTestAccounts.ts";

async function twoAccounts() {
  const { client, library } = await startTestClient();
  const accounts = openTestAccounts(client);
  const first = accounts.active;
  // Added after OpenAccounts exists, so the second account comes in through accountOpened and not
  // through the loop in the constructor.
  const slot = client.addSlot();
  const clientId = client.clientId(slot) as number;
  return { client, library, accounts, first, slot, clientId };
}

const named = (first_name: string) => ({
  "@type": "updateUser",
  user: { "@type": "user", id: 7, first_name },
});

test("each account knows its own people, also what is told while the other one is active", async () => {
  const { client, library, accounts, first, slot, clientId } = await twoAccounts();
  library.push(named("Ada"), 1);
  // Nobody has asked for the second account yet. It hears this name only because it was made when
  // its slot was added.
  library.push(named("Bruno"), clientId);
  client.setActive(slot);
  expect(accounts.active).not.toBe(first);
  expect([first.people.nameOf(7), accounts.active.people.nameOf(7)]).toEqual(["Ada", "Bruno"]);
});

test("who follows is told once for each change of the active account, and finds the same objects again", async () => {
  const { client, accounts, first, slot, library } = await twoAccounts();
  const seen: boolean[] = [];
  accounts.addListener(() => seen.push(accounts.active === first));
  client.setActive(slot);
  library.push(named("Ada"), 1);
  client.setActive(0);
  // The switch to the second gives false, the pushed name gives nothing, and the switch back gives
  // true, as the map still holds the first object.
  expect(seen).toEqual([false, true]);
});

test("an account's objects end with its client, and a later one begins anew", async () => {
  const { client, library, accounts, slot, clientId } = await twoAccounts();
  client.setActive(slot);
  const ended = accounts.active;
  library.push(named("Bruno"), clientId);
  client.setActive(0);
  client.removeSlot(slot);
  expect(ended.td.resources.isDisposed).toBe(true);
  // The map goes by TdAccount, not by slot number, so the new client gets an account that has
  // heard of nobody.
  client.setActive(client.addSlot());
  expect(accounts.active).not.toBe(ended);
  expect(accounts.active.people.person(7)).toBeUndefined();
});
