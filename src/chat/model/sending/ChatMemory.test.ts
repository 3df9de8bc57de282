import { expect, it } from "vitest";
import { createTestPlatform } from "../../../platform/testing/createTestPlatform.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { ChatMemory } from "./ChatMemory.ts";

it("goes on without what can't be read, and puts it aside", () => {
  const { preferences } = createTestPlatform({ preferences: { "answer.5": "{", "answer.6": '{"to":1}' } });
  const td = { preferences } as TdAccount;
  const memory = new ChatMemory("answer");
  expect(memory.get(td, 5)).toBeUndefined();
  expect(memory.conversationsOf(td)).toEqual([{ chatId: 6 }]);
  expect(preferences.getString("unreadable.answer.5")).toBe("{");
});
