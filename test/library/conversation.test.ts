/*
 * Drives the models of a chat and of a comment thread over the real library, while a simulated
 * Telegram plays the other side. The first test hands one chat from a model to its successor, the
 * second lets a thread and the channel's model work on the same post. Both wait for the models to
 * settle, since the library answers later.
 */
import { expect, it } from "vitest";
import { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { MessageThread } from "../../src/chat/replies/MessageThread.ts";
import { settled } from "../chat/SimulatedAccount.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { Others } from "../telegram/Others.ts";
import { addDiscussion } from "../telegram/world/addDiscussion.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { seeded } from "./seededAccount.ts";
import { withConnectedLibrary, withTown } from "./withLibrary.ts";

const { anna } = seeded;

const services = { ghostMode: { suppressReadReceipts: false } };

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
      // Lets the draft rest for a while before the same text is sent, so that the empty draft
      // checked below follows one that had time to be kept.
      await new Promise((resolve) => setTimeout(resolve, 900));
      model.sendFormatted("Hello there", [bold]);
      // Nothing is awaited after sending: the bubble has to be there at once, still marked as
      // sending.
      const bubble = model.messages.at(-1)!;
      expect(bubble).toMatchObject({ text: "Hello there", isSending: true });
      // Goes out while the first may still be on its way. The order has to hold all the same.
      model.sendFormatted("Second", []);
      await settled(model, () => !model.messages.some((message) => message.isSending));
      expect(model.messages.map(({ text }) => text)).toEqual(["Hello from Anna", "Hello there", "Second"]);
      // A message gets another id once it is sent. The key of its row stays the provisional id, so
      // that the row remains the same one.
      expect(model.rowKey(model.messages[1]!.id)).toBe(bubble.id);
      expect(model.draftText).toBe("");

      new Others(telegram).say(telegram.openChat("user", anna.id), anna.id, "Hello back");
      await settled(model, () => model.messages.at(-1)!.text === "Hello back");

      // Here the model goes away without a pause, so leaving must not lose the draft.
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
      // TDLib tells it a moment later.
      await expect.poll(() => again.writing.text).toEqual({ text: "Until tomorrow", entities: [bold] });
      expect(again.messages.at(-1)!.text).toBe("Hello back");
      again.dispose();
    }));

  it("counts the first comment on a post as soon as it is written", () =>
    withTown(async (td, { account }) => {
      const { channel, posts } = addDiscussion(account, 700, [1001, 1002]);
      const app = openLibraryAccount(td);
      await app.chats.loadAll("main", () => true);
      const { chatId } = channel;
      const model = new ChatViewModel({ chatId, account: app, services, openAtLatest: true });
      model.onAppear();
      await settled(model, () => model.isInitialLoadDone);
      // The library's id of a server message is the server's id times 2 ** 20: 3 becomes 3145728.
      const postId = posts.at(-3)!.id * 2 ** 20;
      // Looks the post up anew on each call, and needs it to be loaded.
      const count = () => model.message(postId)!.commentCount;
      expect(count()).toBe(0);

      const thread = new MessageThread(app, chatId, postId);
      const close = thread.open();
      await expect.poll(() => thread.state).toBe("loaded");
      // What Telegram told within the same second may have the comment already.
      await new Promise((resolve) => setTimeout(resolve, 1100));
      await thread.send("First!", async () => true);
      // The thread sends, but the count is read from the channel's model, which has to hear of it
      // through the account.
      await settled(model, () => count() === 1);
      expect(thread.replies.map(({ text }) => text)).toEqual(["First!"]);
      close();
      model.dispose();
    }));
});
