import { expect, it } from "vitest";
import { nothingBlocked } from "../../src/app/testing/openTestAccounts.ts";
import { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { settled } from "../chat/SimulatedAccount.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { Others } from "../telegram/Others.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { seeded } from "./seededAccount.ts";
import { withConnectedLibrary } from "./withLibrary.ts";

const { anna } = seeded;

const services = { ghostMode: { suppressReadReceipts: false }, keywordBlocker: nothingBlocked };

const bold = {
  "@type": "textEntity",
  offset: 0,
  length: 5,
  type: { "@type": "textEntityTypeBold" },
} as const;

describeLibrary("a conversation over the real library", () => {
  it("opens, sends, receives and keeps the draft", () =>
    withConnectedLibrary(async (td, telegram) => {
      const model = new ChatViewModel({ chatId: anna.id, account: openLibraryAccount(td), services });
      model.onAppear();
      await settled(model, () => model.isInitialLoadDone);
      expect(model.title).toBe("Anna Berg");
      expect(model.messages.map(({ text }) => text)).toEqual(["Hello from Anna"]);

      model.setDraft("Hello there", [bold]);
      await new Promise((resolve) => setTimeout(resolve, 900));
      model.sendFormatted("Hello there", [bold]);
      const bubble = model.messages.at(-1)!;
      expect(bubble).toMatchObject({ text: "Hello there", isSending: true });
      model.sendFormatted("Second", []);
      await settled(model, () => !model.messages.some((message) => message.isSending));
      expect(model.messages.map(({ text }) => text)).toEqual(["Hello from Anna", "Hello there", "Second"]);
      expect(model.rowKey(model.messages[1]!.id)).toBe(bubble.id);
      expect(model.draftText).toBe("");

      new Others(telegram).say(telegram.openChat("user", anna.id), anna.id, "Hello back");
      await settled(model, () => model.messages.at(-1)!.text === "Hello back");

      model.setDraft("Until tomorrow", [bold]);
      model.onDisappear();
      model.dispose();
      const again = new ChatViewModel({
        chatId: anna.id,
        account: openLibraryAccount(td),
        services,
        openAtLatest: true,
      });
      again.onAppear();
      await settled(again, () => again.isInitialLoadDone);
      expect(again.writing.text).toEqual({ text: "Until tomorrow", entities: [bold] });
      expect(again.messages.at(-1)!.text).toBe("Hello back");
      again.dispose();
    }));
});
