import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;
declare const openChat: () => { chatId: number } | undefined;
declare const storm: (options: SimulatorOptions["storm"]) => void;

/** Runs in the page before the others. */
export function prepareHappenings(): void {
  Object.assign(window, {
    openChat: () => {
      const title = [...document.querySelectorAll("header h1")].at(-1)?.textContent;
      return program.models!.openAccounts.active.chats.list("main").find((one) => one.title === title);
    },
    storm: (options: SimulatorOptions["storm"]) => {
      Object.assign(program.simulator, { storm: options });
      void program.models!.client.query({ "@type": "testGetDifference" }).catch(() => {});
    },
  });
}

/** What may happen while somebody aims: each runs in the page, and gets a number that is another one each time. */
export const happenings: Readonly<Record<string, (turn: number) => unknown>> = {
  "somebody writes": () => storm({ updates: 2, kinds: ["updateNewMessage"] }),
  "somebody writes here": () =>
    storm({
      updates: 1,
      kinds: ["updateNewMessage"],
      chatIds: [openChat()?.chatId ?? 1].filter((id) => id !== 1),
    }),
  "people react here": () =>
    storm({
      updates: 3,
      kinds: ["updateMessageInteractionInfo"],
      chatIds: [openChat()?.chatId ?? 1].filter((id) => id !== 1),
    }),
  "a message here is deleted": async (turn) => {
    const chat_id = openChat()?.chatId;
    if (!chat_id) return;
    const place = { from_message_id: 0, offset: 0, limit: 8, only_local: false };
    const { messages } = await program.models!.client.query({ "@type": "getChatHistory", chat_id, ...place });
    const message = messages[turn % messages.length];
    if (!message) return;
    const gone = { message_ids: [message.id], is_permanent: true, from_cache: false };
    program.tell({ "@type": "updateDeleteMessages", chat_id, ...gone });
  },
  "a chat leaves the list": (turn) => {
    const chats = program.models!.openAccounts.active.chats.list("main");
    if (chats.length < 12) return;
    const list = { "@type": "chatListMain" };
    const position = { "@type": "chatPosition", list, order: "0", is_pinned: false };
    program.tell({ "@type": "updateChatPosition", chat_id: chats[turn % 8]!.chatId, position });
  },
  "a bot has other buttons": async (turn) => {
    const chat_id = openChat()?.chatId;
    if (!chat_id) return;
    const place = { from_message_id: 0, offset: 0, limit: 6, only_local: false };
    const { messages } = await program.models!.client.query({ "@type": "getChatHistory", chat_id, ...place });
    const type = { "@type": "inlineKeyboardButtonTypeCallback", data: "" };
    const rows = [0, 1, 2].map((row) => [{ text: `Choice ${"abcdefgh"[(turn + row) % 8]}`, type }]);
    for (const message of messages) {
      const reply_markup = { "@type": "replyMarkupInlineKeyboard", rows: rows.slice(turn % 3) };
      const edit = { message_id: message!.id, edit_date: 0, reply_markup };
      program.tell({ "@type": "updateMessageEdited", chat_id, ...edit });
    }
  },
  "Telegram has a notice": (turn) => {
    const text = { "@type": "formattedText", text: `News ${turn}`, entities: [] };
    const content = { "@type": "messageText", text };
    program.tell({ "@type": "updateServiceNotification", type: `AUTH_KEY_DROP_${turn}`, content });
  },
  "a friend calls": async (turn) => {
    const { user_ids } = await program.models!.client.query({ "@type": "getContacts" });
    const line = new BroadcastChannel("calls");
    const key = btoa("\0".repeat(256));
    const id = `${turn}`;
    line.postMessage({ id, what: "rings", userId: user_ids[0], isVideo: false, versions: [], key });
    const reason = { "@type": "callDiscardReasonMissed" };
    setTimeout(() => line.postMessage({ id, what: "over", reason, duration: 0 }), 1500);
  },
};
