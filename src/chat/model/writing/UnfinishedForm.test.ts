import { expect, it } from "vitest";
import { createTestPlatform } from "../../../platform/testing/createTestPlatform.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { unfinishedForm, unfinishedPlaces } from "./UnfinishedForm.ts";

it("finds again where something was left, goes on without what can't be read, and puts that aside", () => {
  const { preferences } = createTestPlatform({ preferences: { "unfinishedForm.comment.-5": "{" } });
  const td = { preferences } as TdAccount;
  expect(unfinishedForm(td, "comment", { chatId: -5 }).content).toBeUndefined();
  expect(preferences.getString("unreadable.unfinishedForm.comment.-5")).toBe("{");
  const places = [{ chatId: -5 }, { chatId: 6, topicId: 3 }, { chatId: 6, topicId: 3, messageId: -9 }];
  const text = { text: "Half a sen", entities: [] };
  for (const place of places) unfinishedForm(td, "comment", place).keep(text);
  expect(unfinishedPlaces(td, "comment")).toEqual(places);
});
