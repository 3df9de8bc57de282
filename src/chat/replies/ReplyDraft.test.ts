import { expect, it } from "vitest";
import { PreferenceScope } from "../../platform/PreferenceScope.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { ReplyDraft } from "./ReplyDraft.ts";

it("an answer to a comment stays one when it is refused, and in the next run", () => {
  const preferences = PreferenceScope.inMemory();
  const open = () => ReplyDraft.of({ preferences } as TdAccount, -1001, 5);
  const draft = open();
  draft.text = "Not with rye";
  draft.answered = { id: 7, senderId: 3 };
  const reply = draft.take();
  expect([draft.text, draft.answered, reply.answered?.id]).toEqual(["", undefined, 7]);
  expect(open()).toMatchObject({ text: "Not with rye", answered: { id: 7, senderId: 3 } });
  draft.giveBack(reply);
  expect(draft).toMatchObject({ text: "Not with rye", answered: { id: 7 } });
  draft.hasLeft(draft.take());
  expect(open()).toMatchObject({ text: "", answered: undefined });
});
