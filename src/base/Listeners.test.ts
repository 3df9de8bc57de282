import { expect, test } from "vitest";
import { Listeners } from "./Listeners.ts";

test("one that leaves while others are told hears nothing, one that comes only what follows", () => {
  const listeners = new Listeners<number>();
  const heard: string[] = [];
  listeners.add((value) => {
    heard.push(`first ${value}`);
    if (value > 1) return;
    leaving.dispose();
    listeners.add((next) => heard.push(`new ${next}`));
  });
  const leaving = listeners.add((value) => heard.push(`leaving ${value}`));
  listeners.tell(1);
  listeners.tell(2);
  expect(heard).toEqual(["first 1", "first 2", "new 2"]);
});
