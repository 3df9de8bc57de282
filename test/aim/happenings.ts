/*
 * Holds the things that can change on the page while somebody aims at it. The preparing function
 * puts a few helpers on the window; after it, any happening can be run in the page by its source
 * text. Some feed a made-up update straight to the program, some send requests to the simulator,
 * and one uses a broadcast channel. The number each one gets picks the variant by remainders, so
 * the same number gives the same choice for the same state of the page.
 */
import type { message } from "../../protocol/generated/td.ts";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import type { AppModels } from "../../src/models/AppModels.ts";
import type { Program } from "../chats/programPage.tsx";

/**
 * These names are only declared here. At run time they are globals of the page, which is what lets
 * a happening work after it has been cut loose from its module.
 */
declare const program: Program;
declare const openChat: () => { chatId: number } | undefined;
declare const ask: AppModels["client"]["query"];
declare const newest: (chatId: number, limit: number) => Promise<message[]>;
declare const storm: (options: SimulatorOptions["storm"]) => void;

/** Runs in the page before the others. */
export function prepareHappenings(): void {
  Object.assign(window, {
    openChat: () => {
      // The last heading belongs to the page opened last. The chat is found by its title, so on a
      // page whose heading is no chat's title the result is undefined, and most happenings for the
      // open chat then do nothing.
      const title = [...document.querySelectorAll("header h1")].at(-1)?.textContent;
      return program.models!.openAccounts.active.chats.list("main").find((one) => one.title === title);
    },
    ask: program.models!.client.query.bind(program.models!.client),
    newest: async (chat_id: number, limit: number) => {
      // Starting from message 0 means starting from the newest one.
      const place = { from_message_id: 0, offset: 0, limit, only_local: false };
      return (await ask({ "@type": "getChatHistory", chat_id, ...place })).messages;
    },
    storm: (options: SimulatorOptions["storm"]) => {
      Object.assign(program.simulator, { storm: options });
      // The options alone set nothing going; this request follows so that the simulator acts on
      // them. Its answer doesn't matter, and a failure is dropped so that it doesn't count as a
      // page error.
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
    const messages = await newest(chat_id, 8);
    // In an empty chat the remainder is NaN and the message undefined, which the next line
    // catches.
    const message = messages[turn % messages.length];
    if (!message) return;
    const gone = { message_ids: [message.id], is_permanent: true, from_cache: false };
    program.tell({ "@type": "updateDeleteMessages", chat_id, ...gone });
  },
  "a chat leaves the list": (turn) => {
    const chats = program.models!.openAccounts.active.chats.list("main");
    // Chats leave for good, and a long walk would empty the list. With at least twelve left, one
    // of the first eight can also be picked without a check.
    if (chats.length < 12) return;
    const list = { "@type": "chatListMain" };
    // An order of 0 takes the chat out of the list.
    const position = { "@type": "chatPosition", list, order: "0", is_pinned: false };
    program.tell({ "@type": "updateChatPosition", chat_id: chats[turn % 8]!.chatId, position });
  },
  "a bot has other buttons": async (turn) => {
    const chat_id = openChat()?.chatId;
    if (!chat_id) return;
    const type = { "@type": "inlineKeyboardButtonTypeCallback", data: "" };
    const rows = [0, 1, 2].map((row) => [{ text: `Choice ${"abcdefgh"[(turn + row) % 8]}`, type }]);
    for (const message of await newest(chat_id, 6)) {
      // Leaves three, two or one of the rows. With turn 5 the labels are Choice f, g and h, and
      // since 5 % 3 is 2, only Choice h remains. Buttons thus change in both text and place.
      const reply_markup = { "@type": "replyMarkupInlineKeyboard", rows: rows.slice(turn % 3) };
      const edit = { message_id: message.id, edit_date: 0, reply_markup };
      program.tell({ "@type": "updateMessageEdited", chat_id, ...edit });
    }
  },
  "a bot has another keyboard": async (turn) => {
    const chat_id = openChat()?.chatId;
    const [message] = chat_id ? await newest(chat_id, 1) : [];
    if (!message) return;
    const type = { "@type": "keyboardButtonTypeText" };
    const rows = [0, 1, 2].map((row) => [{ text: `Answer ${"abcdefgh"[(turn + row) % 8]}`, type }]);
    const reply_markup = {
      "@type": "replyMarkupShowKeyboard",
      rows: rows.slice(turn % 3),
      is_persistent: true,
    };
    // Every fourth turn takes the keyboard away. Otherwise the newest message is passed off as an
    // incoming one that brings the keyboard, whoever wrote it.
    const reply_markup_message =
      turn % 4 === 0 ? undefined : { ...message, is_outgoing: false, reply_markup };
    program.tell({ "@type": "updateChatReplyMarkup", chat_id, reply_markup_message });
  },
  "a poll ends or gets votes": async (turn) => {
    const chat_id = openChat()?.chatId;
    // Without an open chat the loop runs over an empty list.
    for (const { id: message_id, content } of chat_id ? await newest(chat_id, 20) : []) {
      if (content["@type"] !== "messagePoll") continue;
      // With turn 7 the first three options get 7 % 5 = 2, 7 % 6 = 1 and 7 % 7 = 0 votes. The
      // percentages are fixed at 10, 20, 30 and so on and don't follow from the votes; what counts
      // is that the bars and numbers move.
      const options = content.poll.options.map((option, index) => ({
        ...option,
        voter_count: turn % (index + 5),
        vote_percentage: 10 * (index + 1),
      }));
      const poll = { ...content.poll, options, is_closed: turn % 3 === 0, total_voter_count: turn % 9 };
      program.tell({
        "@type": "updateMessageContent",
        chat_id,
        message_id,
        new_content: { ...content, poll },
      });
    }
  },
  "the user blocks somebody on their phone": async (turn) => {
    const { user_ids } = await ask({ "@type": "getContacts" });
    const sender_id = { "@type": "messageSenderUser", user_id: user_ids[turn % 9]! } as const;
    // Even turns block, odd ones unblock: no list means that the sender is on none.
    const block_list = turn % 2 === 0 ? ({ "@type": "blockListMain" } as const) : undefined;
    await ask({ "@type": "setMessageSenderBlockList", sender_id, block_list });
  },
  "the user plans a message on their phone, or one goes out": async (turn) => {
    const chat_id = openChat()?.chatId ?? program.models!.openAccounts.active.chats.list("main")[0]!.chatId;
    const planned = await ask({ "@type": "getChatScheduledMessages", chat_id }).catch(() => null);
    // Not in every chat may they write.
    if (!planned) return;
    const { messages } = planned;
    // Once more than two messages are planned, one is deleted instead of another being added, so
    // that the plans don't pile up.
    if (messages.length > 2) {
      const message_ids = [messages[turn % messages.length]!.id];
      return ask({ "@type": "deleteMessages", chat_id, message_ids, revoke: true });
    }
    // 90,000 seconds are 25 hours, less up to 998 seconds, so the time is always more than a day
    // ahead. The part taken off differs between turns, so a new plan may be placed before older
    // ones.
    const send_date = Math.floor(Date.now() / 1000) + 90_000 - (turn % 999);
    const scheduling_state = { "@type": "messageSchedulingStateSendAtDate", send_date } as const;
    const text = { "@type": "formattedText", text: `Plan ${turn}` } as const;
    return ask({
      "@type": "sendMessage",
      chat_id,
      options: { "@type": "messageSendOptions", scheduling_state },
      input_message_content: { "@type": "inputMessageText", text },
    });
  },
  "the line breaks for a moment": () => {
    const tell = (state: string) =>
      program.tell({ "@type": "updateConnectionState", state: { "@type": `connectionState${state}` } });
    tell("WaitingForNetwork");
    // Comes back after 1.2 seconds, longer than a whole aim, so the press itself usually falls
    // into the time without a connection.
    setTimeout(() => tell("Ready"), 1200);
  },
  "topics change places": async (turn) => {
    const chats = program.models!.openAccounts.active.chats.list("main");
    const chat_id = chats.find(({ title }) => title === "Community Garden")?.chatId;
    if (!chat_id) return;
    const page = { query: "", offset_date: 0, offset_message_id: 0, offset_forum_topic_id: 0, limit: 20 };
    const { topics } = await ask({ "@type": "getForumTopics", chat_id, ...page });
    const { info, is_pinned } = topics[turn % topics.length]!;
    const { forum_topic_id } = info;
    // Turning the pin over moves the topic to or from the top, and the same topic can go back in a
    // later turn.
    await ask({ "@type": "toggleForumTopicIsPinned", chat_id, forum_topic_id, is_pinned: !is_pinned });
  },
  "a folder comes or goes": (turn) => {
    const folder = (id: number) => ({
      "@type": "chatFolderInfo",
      id,
      name: { "@type": "chatFolderName", text: { "@type": "formattedText", text: `Folder ${id}` } },
      icon: { "@type": "chatFolderIcon", name: "Custom" },
      color_id: -1,
    });
    // The four ids follow one another, so exactly one is left out each time: turn 6 drops folder
    // 2, turn 7 drops folder 5. The tabs after it shift, and the main list changes its place
    // between first and second as well.
    const chat_folders = [2, 3, 4, 5].filter((id) => (turn + id) % 4 !== 0).map(folder);
    program.tell({ "@type": "updateChatFolders", chat_folders, main_chat_list_position: turn % 2 });
  },
  "Telegram has a notice": (turn) => {
    const text = { "@type": "formattedText", text: `News ${turn}`, entities: [] };
    const content = { "@type": "messageText", text };
    // The turn is part of both type and text, so that each notice differs from the one before.
    program.tell({ "@type": "updateServiceNotification", type: `AUTH_KEY_DROP_${turn}`, content });
  },
  "the price of something is known at last": () => program.askForStars(),
  "a friend calls": async (turn) => {
    const { user_ids } = await ask({ "@type": "getContacts" });
    // A broadcast channel doesn't deliver to the object that posts, but other channel objects of
    // the same name do get the message, also those in this page.
    const line = new BroadcastChannel("calls");
    const key = btoa("\0".repeat(256));
    const id = `${turn}`;
    line.postMessage({ id, what: "rings", userId: user_ids[0], isVideo: false, versions: [], key });
    const reason = { "@type": "callDiscardReasonMissed" };
    // Carries the same id as the ringing, so that it ends this call and no other. The call window
    // thus comes during one aim and goes by itself 1.5 seconds later.
    setTimeout(() => line.postMessage({ id, what: "over", reason, duration: 0 }), 1500);
  },
};
