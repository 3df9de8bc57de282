import { expect, test } from "vitest";
import { failureText } from "../../../l10n/failureText.ts";
import { PreferenceScope } from "../../../platform/PreferenceScope.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ForwardOptions } from "../records/ForwardOptions.ts";
import {
  ForwardBlockedException,
  forwardMessagesWithOptions,
  isForwardProtectedError,
} from "./forwardMessages.ts";

const plain: ForwardOptions = { removeCaption: false, sendCopy: false };

async function forward(ids: number[], options: ForwardOptions, properties: TdObject, missing = false) {
  const sent: TdObject[] = [];
  const td = {
    ask: async (request: TdObject) => (request["@type"] === "getMessageProperties" ? properties : undefined),
    clock: { now: 0 },
    preferences: PreferenceScope.inMemory(),
    updates: { listen: () => ({ dispose() {} }) },
    async query(request: TdObject): Promise<TdObject> {
      if (request["@type"] !== "forwardMessages") return {};
      sent.push(request);
      return {
        "@type": "messages",
        messages: (request.message_ids as number[]).map((id) => (missing ? null : { id })),
      };
    },
  } as unknown as TdAccount;
  const error = await forwardMessagesWithOptions({ td }, 1, ids, options, 2, async () => true).catch(
    (reason) => reason,
  );
  return { sent, error };
}

test("a forward goes out in ascending hundreds", async () => {
  const ids = Array.from({ length: 130 }, (_, index) => 130 - index);
  const { sent } = await forward(ids, plain, { can_be_forwarded: true });
  expect(sent.map((request) => (request.message_ids as number[]).length)).toEqual([100, 30]);
  expect(sent[1]).toMatchObject({ chat_id: 2, from_chat_id: 1, message_ids: ids.slice(0, 30).reverse() });
});

test("a copy needs another right than a forward, and nothing goes when one message lacks it", async () => {
  const copy = { removeCaption: true, sendCopy: false };
  const blocked = await forward([1], copy, { can_be_forwarded: true });
  expect(blocked).toMatchObject({ sent: [], error: new ForwardBlockedException() });
  expect(failureText(blocked.error, "chatSaveFailed")).toBe(
    "Save failed: This message is protected and can’t be forwarded",
  );
  const { sent } = await forward([1], copy, { can_be_copied: true });
  expect(sent).toMatchObject([{ send_copy: true, remove_caption: true }]);
});

test("a message that Telegram silently left out is a failure", async () => {
  const { error } = await forward([1], plain, { can_be_forwarded: true }, true);
  expect(isForwardProtectedError(error)).toBe(true);
  expect(isForwardProtectedError(new TdError(400, "CHAT_FORWARDS_RESTRICTED"))).toBe(true);
  expect(isForwardProtectedError(new TdError(500, "Request timed out"))).toBe(false);
});
