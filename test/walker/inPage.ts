import type * as td from "../../protocol/generated/td.ts";
import type { Program } from "../chats/programPage.tsx";

// What the walker runs in the page. Each function goes there as a text, so it can use nothing around it.

declare const program: Program;
declare const lastMessage: string | null;
declare const titleAround: (element: Element | null | undefined) => string;

/** Something that a click at this place would reach. */
export interface Spot {
  readonly x: number;
  readonly y: number;
  readonly text: string;
}

/** For each selector what it finds within reach, the newest of too many. */
export function findSpots(selectors: readonly string[]): Spot[][] {
  return selectors.map((selector) =>
    [...document.querySelectorAll(selector)].slice(-60).flatMap((element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect();
      const x = (Math.max(left, 0) + Math.min(right, innerWidth)) / 2;
      const y = (Math.max(top, 0) + Math.min(bottom, innerHeight)) / 2;
      if (right - left < 2 || bottom - top < 2 || !element.contains(document.elementFromPoint(x, y)))
        return [];
      return [{ x, y, text: `${element.getAttribute("aria-label") ?? ""} ${element.textContent}`.trim() }];
    }),
  );
}

/** What a list says there, such as the scheduled message that a button calls off. */
export function listItemAt([x, y]: readonly [x: number, y: number]): string {
  return document.elementFromPoint(x, y)?.closest("li")?.textContent ?? "";
}

export function readFile(path: string): Promise<Uint8Array> {
  return program.models!.platform.files.readBytes(path);
}

/** Where the next key goes, as the user sees it. */
export interface WritingPlace {
  readonly slot: number;
  /** Empty while its header says something else. */
  readonly chat: string;
  readonly isEdit: boolean;
  readonly text: string;
}

export function writingPlace(): WritingPlace | null {
  const field = document.activeElement;
  if (!field?.matches('[contenteditable="true"]')) return null;
  // The sheet for long posts writes for the field below it.
  const fields = [...document.querySelectorAll('[contenteditable="true"]')];
  const below = fields.find((one) => !one.closest("[data-modal], [data-covered]"));
  const own = field.closest("[data-modal]") ? below : field;
  // A forum's feed has none.
  let screen = own ?? document.querySelector('[aria-label="Channel settings"]');
  while (screen && !screen.querySelector("header h1")) screen = screen.parentElement;
  return {
    slot: program.models!.client.activeSlot,
    chat: titleAround(screen),
    isEdit: /Edit Message: /.test(screen?.textContent ?? ""),
    text: field.textContent ?? "",
  };
}

/** The chat in which that is, and its account. */
export function chatAround(selector: string): Pick<WritingPlace, "slot" | "chat"> {
  return {
    slot: program.models!.client.activeSlot,
    chat: titleAround([...document.querySelectorAll(selector)].at(-1)),
  };
}

/** A page or sheet on which something is written in several fields, and then sent or kept. */
export interface Form {
  /** The chat that it was opened in, if it was in one. */
  readonly chat: string;
  readonly slot: number;
  readonly texts: readonly string[];
}

/** The form with this title; null once it is closed. */
export function readForm(title: string): Form | null {
  const heading = [...document.querySelectorAll("h1")].find(
    (one) => one.textContent === title && !one.closest("[inert], [aria-hidden=true]"),
  );
  if (!heading) return null;
  const composers = [...document.querySelectorAll('[contenteditable="true"]')];
  let form: Element | null = heading;
  while (form && !form.querySelector("textarea, input")) form = form.parentElement;
  const fields = [...(form?.querySelectorAll<HTMLInputElement>("textarea, input") ?? [])];
  return {
    chat: titleAround(composers.findLast((one) => !one.closest("[data-modal]"))),
    slot: program.models!.client.activeSlot,
    texts: fields.map(({ value }) => value),
  };
}

/** All that is written in forms, also in those that something else lies over. */
export function allFields(): string {
  return [...document.querySelectorAll<HTMLInputElement>("textarea, input")]
    .map(({ value }) => value)
    .join("\n");
}

/** What was written in forms that something led away from. They are there again with their chat. */
export function leftForms(): string {
  const { preferences } = program.models!.platform;
  return preferences
    .keys()
    .filter((key) => key.includes(".unfinishedForm."))
    .map((key) => preferences.getString(key))
    .join("\n");
}

/** All that is written on the sheet or page on top, below a question about it. */
export function formTexts(): string {
  const sheets = [...document.querySelectorAll("[data-modal]:not([aria-hidden])")];
  const sheet = sheets.findLast((one) => !one.querySelector("[role=alertdialog]"));
  const pages = [...document.querySelectorAll("[data-presentation]:not([data-covered])")];
  const fields = (sheet ?? pages.at(-1))?.querySelectorAll("textarea, input, [contenteditable=true]") ?? [];
  return [...fields].map((one) => ("value" in one ? one.value : one.textContent)).join("\n");
}

/** The message or post that a button there does something with; null when that is something else. */
export function messageOf([x, y]: readonly [x: number, y: number]): string | null {
  const button = document.elementFromPoint(x, y);
  const post = button?.closest("[role=menu]") ? null : button?.closest("article");
  return post ? post.textContent : lastMessage;
}

/** What is ticked off while messages are being selected, and whether all of it is on the page. */
export function selectedMessages(): { readonly text: string; readonly isWhole: boolean } | null {
  const toolbar = document.querySelector('[role="toolbar"]');
  if (!toolbar) return null;
  let screen: Element | null = toolbar;
  while (screen && !screen.querySelector("header h1")) screen = screen.parentElement;
  const ticked = [
    ...document.querySelectorAll('article [role="checkbox"][aria-checked="true"]:not([inert] *)'),
  ];
  const count = Number.parseInt(screen?.querySelector("header h1")?.textContent ?? "", 10);
  const text = ticked.map((box) => box.getAttribute("aria-label")).join("\n");
  return { text, isWhole: ticked.length === count };
}

/**
 * Notes every text that is shown, however briefly, and that no user should see; the message whose menu was opened
 * last, null after that of something else; and the messages whose sending was cancelled, or that were saved.
 */
export function watch(): void {
  // The chat in which something is, as its header names it.
  const titleAround = (element: Element | null | undefined) => {
    let screen = element;
    while (screen && !screen.querySelector("header h1")) screen = screen.parentElement;
    const title = screen?.querySelector("header h1")?.textContent ?? "";
    return title.replace(/\s*\(\d+\)$|^\d+ messages? selected$/, "");
  };
  Object.assign(window, { lastMessage: null, titleAround });
  const noteMessage = ({ target }: Event) => {
    const lastMessage = (target as Element).closest("[data-bubble-row]")?.textContent ?? null;
    Object.assign(window, { lastMessage });
  };
  window.addEventListener("contextmenu", noteMessage, { capture: true });

  // A picture may arrive under a finger that meant something else: then its sending is cancelled all the same.
  const cancelled: string[] = [];
  Object.assign(window, { cancelled });
  const noteCancelled = ({ target }: Event) => {
    const message = (target as Element).closest('[aria-label="Cancel"]')?.closest("[data-bubble-row]");
    if (message) cancelled.push(message.textContent ?? "");
  };
  window.addEventListener("click", noteCancelled, { capture: true });

  // A menu may come or change under the finger, too.
  const saved: string[] = [];
  Object.assign(window, { saved });
  const noteSaved = ({ target }: Event) => {
    const item = (target as Element).closest('[role^="menuitem"]');
    if (item?.textContent.trim() === "Save to Saved Messages") saved.push(lastMessage ?? "");
  };
  window.addEventListener("click", noteSaved, { capture: true });

  // To which chat something is forwarded: rows may move under the finger.
  const noteTarget = ({ target }: Event) => {
    const row = (target as Element).closest('[role="option"]');
    const page = row?.closest("[data-presentation]");
    if (page?.querySelector("h1")?.textContent === "Forward to")
      Object.assign(window, { lastTarget: row!.textContent });
  };
  window.addEventListener("click", noteTarget, { capture: true });

  // Nobody sees the machine's own ones here.
  const notices: unknown[] = [];
  class Notice {
    static readonly permission = "granted";
    static readonly requestPermission = async () => "granted";
    readonly onclick = null;
    constructor(readonly title: string) {
      notices.push(this);
    }
    close() {
      if (notices.includes(this)) notices.splice(notices.indexOf(this), 1);
    }
  }
  Object.assign(window, { notices, Notification: Notice });

  // Licences are longer, and have everything.
  const isRaw = (text: string) =>
    (text.length < 1000 && /\b[A-Z][A-Z0-9]*(_[A-Z0-9]+)+\b|\bundefined\b|\bNaN\b|\[object /.test(text)) ||
    /^[a-z]+([A-Z][a-z0-9]*)+$/.test(text.trim());
  const faults: string[] = [];
  Object.assign(window, { rawTexts: faults });
  let emptyFor = 0;
  setInterval(() => {
    const pages = [...document.querySelectorAll("[data-presentation]:not([data-covered], [data-covered] *)")];
    const isEmpty = pages.some((page) => !page.textContent && !page.querySelector("svg, img, canvas, video"));
    emptyFor = isEmpty ? emptyFor + 1 : 0;
    if (emptyFor === 20) faults.push("a page that stays blank");
  }, 500);
  const look = (node: Node) => {
    const walker = document.createTreeWalker(node, NodeFilter.SHOW_TEXT);
    for (let text: Node | null = node; text; text = walker.nextNode())
      if (text instanceof Text && isRaw(text.data) && !text.parentElement?.closest("style, script"))
        faults.push(text.data.trim());
  };
  new MutationObserver((records) => {
    for (const { type, target, addedNodes } of records) {
      if (type === "characterData") look(target);
      else for (const node of addedNodes) look(node);
    }
  }).observe(document, { subtree: true, childList: true, characterData: true });
}

/** A text of the user, as Telegram has it. */
export interface KeptText {
  readonly slot: number;
  readonly chat: string;
  /** In a forum. */
  readonly topic?: string;
  readonly text: string;
  readonly state: "sent" | "underWay" | "draft";
  readonly isForward?: boolean;
  /** Of a message: tells whoever looks for a fault which one it is. */
  readonly id?: number;
  /** The type of a message's content. */
  readonly content?: string;
  /** The name of the folder in which the user's own file was, before it was sent. */
  readonly file?: string;
}

/** Everything that the user wrote since then, in all accounts. */
export async function readTelegram(since: number): Promise<KeptText[]> {
  const { client, accounts, platform } = program.models!;

  const fileIn = (content: object) =>
    /upload.([0-9a-f]{8}(.[0-9a-f]{4}){3}.[0-9a-f]{12})/
      .exec(JSON.stringify(content))?.[1]
      ?.replace(/_/g, "-");

  const readAccount = async (slot: number): Promise<KeptText[][]> => {
    const own = (key: string) =>
      JSON.parse(platform.preferences.getString(`account.${slot}.${key}`) ?? "null");
    const ask = async (request: td.$Function) => {
      const answer: unknown = await client.queryTo(request as never, client.clientId(slot)!);
      return answer as never;
    };
    const { id: me }: td.user = await ask({ "@type": "getMe" });

    const read = new Set<number>();
    const readChat = async (chat_id: number): Promise<KeptText[]> => {
      if (read.has(chat_id)) return [];
      read.add(chat_id);
      const { title, type, draft_message, view_as_topics }: td.chat = await ask({
        "@type": "getChat",
        chat_id,
      });
      const chat = chat_id === me ? "Saved Messages" : title;
      const kept: KeptText[] = [{ slot, chat, text: title, state: "sent" }];
      const draft = draft_message?.content;
      if (draft?.["@type"] === "draftMessageContentText")
        kept.push({ slot, chat, text: draft.text.text, state: "draft" });
      const topics = new Map<number, string>();
      const { supergroup_id } = type as Partial<td.chatTypeSupergroup>;
      const group: td.supergroup[] = supergroup_id
        ? [await ask({ "@type": "getSupergroup", supergroup_id })]
        : [];
      if (group[0]?.is_forum) {
        const offset = { offset_date: 0, offset_message_id: 0, offset_forum_topic_id: 0 };
        const request = { "@type": "getForumTopics", chat_id, query: "", ...offset, limit: 100 } as const;
        const list: td.forumTopics = await ask(request);
        for (const { info, draft_message } of list.topics) {
          const { name: topic } = info;
          topics.set(info.forum_topic_id, topic);
          const content = draft_message?.content;
          if (content?.["@type"] === "draftMessageContentText")
            kept.push({ slot, chat, topic, text: content.text.text, state: "draft" });
        }
      }
      if (group[0]?.is_channel && group[0].has_linked_chat) {
        const request = { "@type": "getSupergroupFullInfo", supergroup_id: group[0].id } as const;
        const { linked_chat_id }: td.supergroupFullInfo = await ask(request);
        kept.push(...(await readChat(linked_chat_id)));
      }
      // What is half-written waits in the program, too.
      const left = new RegExp(
        `^account\\.${slot}\\.(unfinishedForm\\.([a-z]+)\\.${chat_id}(?:/(\\d+))?(?:\\.(-?\\d+))?)$`,
      );
      for (const key of platform.preferences.keys()) {
        const [, name, kind, topicId, messageId] = left.exec(key) ?? [];
        if (!name) continue;
        const content = own(name);
        // Telegram has the chat's own draft; it may refuse to tell that of a topic, and tells none of a whole forum.
        const isTold = topicId ? content.isTold : !view_as_topics;
        if (kind === "message" && isTold) continue;
        const place = { slot, chat, topic: topics.get(Number(topicId)), state: "draft" } as const;
        if (kind === "voices")
          for (const voice of content) kept.push({ ...place, text: "messageVoiceNote", file: fileIn(voice) });
        let words = JSON.stringify(kind === "message" ? content.text : content);
        if (kind === "edit") {
          // What the message says already is still there once.
          const request = { "@type": "getMessage", chat_id, message_id: Number(messageId) } as const;
          const message = await ask(request).catch(() => null);
          for (const word of JSON.stringify(message).match(/w\d+q/g) ?? []) words = words.replace(word, "");
        }
        kept.push({ ...place, text: words });
      }
      // So does what isn't on its way yet, and what Telegram refused.
      for (const { parts, state, topicId } of own(`outbox.${chat_id}`)?.entries ?? []) {
        const words = JSON.stringify(parts);
        const topic = topics.get(topicId);
        if (state === "refused") kept.push({ slot, chat, topic, text: words, state: "draft" });
        else if (state === "waiting") kept.push({ slot, chat, topic, text: words, state: "underWay" });
      }
      const take = ({ messages }: td.messages) => {
        for (const message of messages) {
          if (!message?.is_outgoing) continue;
          const { text, caption, poll, list } = message.content as {
            text?: td.formattedText;
            caption?: td.formattedText;
            poll?: td.poll;
            list?: td.checklist;
          };
          const parts = poll
            ? [poll.question, ...poll.options.map((option) => option.text)]
            : list && [list.title, ...list.tasks.map((task) => task.text)];
          const words = parts?.map((part) => part.text).join("\n") ?? text?.text ?? caption?.text;
          if (!words && message.date < since) continue;
          const written = words || message.content["@type"];
          const isPending = message.sending_state?.["@type"] === "messageSendingStatePending";
          const { topic_id: place } = message;
          const topic =
            place?.["@type"] === "messageTopicForum" ? topics.get(place.forum_topic_id) : undefined;
          const isForward = message.forward_info !== undefined;
          const state = isPending ? "underWay" : "sent";
          kept.push({
            slot,
            chat,
            topic,
            text: written,
            state,
            isForward,
            id: message.id,
            content: message.content["@type"],
            file: fileIn(message.content),
          });
        }
      };
      // Who can't post in a channel has none there, and isn't told so.
      const later: td.messages | null = await ask({ "@type": "getChatScheduledMessages", chat_id }).catch(
        () => null,
      );
      if (later) take(later);
      const page = { "@type": "getChatHistory", chat_id, offset: 0, limit: 100, only_local: false } as const;
      for (let oldest: td.message | null | undefined, from = 0; !oldest || oldest.date >= since; ) {
        const history: td.messages = await ask({ ...page, from_message_id: from });
        take(history);
        oldest = history.messages.at(-1);
        if (!oldest) break;
        from = oldest.id;
      }
      return kept;
    };

    const lists: td.chats[] = await Promise.all(
      (["chatListMain", "chatListArchive"] as const).map((list) =>
        ask({ "@type": "getChats", chat_list: { "@type": list }, limit: 500 }),
      ),
    );
    // A new post belongs to no channel until it is sent.
    const post: KeptText = { slot, chat: "", text: own("unfinishedForm.post.0")?.text ?? "", state: "draft" };
    return [[post], ...(await Promise.all(lists.flatMap(({ chat_ids }) => chat_ids).map(readChat)))];
  };

  return (await Promise.all(accounts.accounts.map(({ slot }) => readAccount(slot)))).flat(2);
}

/** Buttons whose taps go to a neighbour that is drawn elsewhere: it reaches further than it can be seen. */
export function stolenTaps(): string[] {
  const things = "a, button, input, textarea, [role=option], [role^=menuitem]";
  const name = (one: Element) => `"${(one.ariaLabel ?? one.textContent).trim().slice(0, 40)}"`;
  const stolen = [...document.querySelectorAll("button:not([inert] *)")].flatMap((button) => {
    const { left, top, width, height } = button.getBoundingClientRect();
    if (width < 4 || height < 4) return [];
    const places = [0.1, 0.25, 0.5, 0.75, 0.9];
    const thieves = places.flatMap((across) =>
      places.flatMap((down) => {
        const [x, y] = [left + across * width, top + down * height];
        const thief = document.elementFromPoint(x, y)?.closest(things);
        if (!thief || thief.contains(button) || button.contains(thief)) return [];
        // Else it is covered anyway.
        const at = document.elementsFromPoint(x, y);
        if (!button.contains(at.find((one) => !thief.contains(one)) ?? null)) return [];
        const box = thief.getBoundingClientRect();
        const isDrawnThere = x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;
        return isDrawnThere ? [] : [name(thief)];
      }),
    );
    return thieves.length > 0
      ? [`${thieves.length}/25 of ${name(button)} go to ${[...new Set(thieves)]}`]
      : [];
  });
  return [...new Set(stolen)];
}
