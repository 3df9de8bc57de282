/*
 * Takes one Audience through locking and switching accounts; each step builds on the news that
 * earlier ones left waiting.
 */
import { expect, it } from "vitest";
import { Audience } from "./Audience.ts";

const [ana, boris, nobody] = [{ clientId: 1 }, { clientId: 2 }, { clientId: 0 }];

it("tells of an account only while it is shown and somebody looks, and loses nothing until then", () => {
  const audience = new Audience();
  const told: string[] = [];
  const tell = (text: string, owner?: { clientId: number }) => audience.tell(() => told.push(text), owner);
  // Empties the list while reading it, so each check sees only what was told since the last.
  const newlyTold = () => told.splice(0);

  audience.show(ana);
  tell("of Ana", ana);
  tell("of Boris", boris);
  tell("of whoever is shown");
  expect(newlyTold()).toEqual(["of Ana", "of whoever is shown"]);

  audience.look(false);
  tell("under the lock");
  audience.show(nobody);
  audience.look(true);
  tell("late, of an account that goes on behind the decoy");
  tell("of the decoy itself", nobody);
  expect(newlyTold()).toEqual(["of the decoy itself"]);

  audience.show(boris);
  expect(newlyTold()).toEqual(["of Boris"]);
  // This news took Ana's id 1 when it was told, so neither the empty account nor Boris released
  // it.
  audience.show(ana);
  expect(newlyTold()).toEqual(["under the lock"]);
});
