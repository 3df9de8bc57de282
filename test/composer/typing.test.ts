import { afterEach, expect, it } from "vitest";
import { ChatInputBarState } from "../../src/chat/composer/bar/ChatInputBarState.ts";
import { quiet, SimulatedAccount } from "../chat/SimulatedAccount.ts";

let account: SimulatedAccount;
afterEach(() => account.close());

it("tells others that the user is typing, and not that a draft came from another device", async () => {
  account = await SimulatedAccount.start({ history: 50 });
  const vm = await account.open("Oscar Nyström");
  const state = new ChatInputBarState(vm);
  const disconnect = state.connect();
  const text = { "@type": "formattedText", text: "From the phone" };
  const draft_message = {
    "@type": "draftMessage",
    content: { "@type": "draftMessageContentText", text },
  };
  account.tell({ "@type": "updateChatDraftMessage", chat_id: vm.chatId, draft_message, positions: [] });
  await quiet();
  expect(state.controller.text).toBe("From the phone");
  expect(account.sent("sendChatAction")).toEqual([]);
  state.controller.type("!");
  expect(account.sent("sendChatAction")).toHaveLength(1);
  disconnect();
});
