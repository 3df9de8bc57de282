import { ChatView } from "../../../src/chat/screen/ChatView.tsx";
import { Navigator } from "../../../src/navigation/Navigator.ts";
import { registerPages } from "../../../src/navigation/pageViews.ts";
import type { TdClient } from "../../../src/tdlib/TdClient.ts";
import { TdJson } from "../../../src/tdlib/TdJson.ts";
import { findChat } from "./findChat.ts";
import { frames, painted } from "./frames.ts";
import { showPages } from "./showPages.tsx";

export interface Conversation {
  /** Milliseconds from the tap to the first picture with messages. */
  readonly opened: readonly number[];
  /** The same at a message from the middle of its history. */
  readonly jumped: readonly number[];
  /** From the request that sends a message to its picture. */
  readonly received: readonly number[];
  readonly scrolled: Scrolled;
  readonly storm: Storm;
}

interface Scrolled {
  readonly messages: number;
  readonly seconds: number;
  readonly longestFrame: number;
  readonly longFrames: number;
  /** Tasks of the main thread over 50 ms: the browser names no shorter ones. */
  readonly longTasks: number;
  readonly mostNodes: number;
  /** How far a text was at most, while older pages came, from where the scrolling alone would have taken it. */
  readonly worstShift: number;
  /** Megabytes, a fifth of the way up and at its end. */
  readonly memory: readonly [number, number];
}

interface Storm {
  readonly seconds: number;
  readonly longestFrame: number;
  readonly longFrames: number;
  /** Drawn rows that changed, and how many there were. */
  readonly changedRows: number;
  readonly rows: number;
}

const title = "Canal Street 14";
const runs = 9;
const messagesToScroll = 10_000;

const navigator = new Navigator();
registerPages({ chat: async () => ChatView });

const list = () => document.querySelector<HTMLElement>("section[aria-label]");
const rows = () => [...document.querySelectorAll<HTMLElement>("[data-bubble-row]")];

/** Milliseconds until a picture in which the condition holds. */
async function untilPicture(begin: () => void, holds: () => boolean): Promise<number> {
  const start = performance.now();
  begin();
  for (;;) {
    const now = await painted();
    if (holds()) return now - start;
    if (now - start > 10_000) throw new Error("The picture never came");
  }
}

export async function measureConversation(client: TdClient): Promise<Conversation> {
  await showPages(client, navigator);
  const chatId = await findChat(client, title);
  const open = async (messageId?: number) => {
    const time = await untilPicture(
      () => void navigator.push("chat", { chatId, title, messageId }),
      () => rows().length > 5,
    );
    await new Promise((resolve) => setTimeout(resolve, 500));
    return time;
  };
  const opened: number[] = [];
  const jumped: number[] = [];
  const middle = await middleMessage(client, chatId);
  for (let run = 0; run < runs; run++) {
    opened.push(await open());
    navigator.pop();
    jumped.push(await open(middle));
    navigator.pop();
  }

  await open();
  await returnToLatest();
  await new Promise((resolve) => setTimeout(resolve, 500));
  const received: number[] = [];
  for (let run = 0; run < runs; run++) {
    const text = `Measured ${run} of ${runs}`;
    const content = { "@type": "inputMessageText", text: { "@type": "formattedText", text } } as const;
    received.push(
      await untilPicture(
        () => client.send({ "@type": "sendMessage", chat_id: chatId, input_message_content: content }),
        () => rows().some((row) => row.textContent?.includes(text)),
      ),
    );
  }
  const storm = await watchStorm(client);
  const scrolled = await scroll();
  return { opened: opened.slice(1), jumped: jumped.slice(1), received, scrolled, storm };
}

async function middleMessage(client: TdClient, chat_id: number): Promise<number> {
  const end = { chat_id, offset: 0, limit: 1, only_local: false };
  const newest = await client.query({ "@type": "getChatHistory", from_message_id: 0, ...end });
  const last = TdJson.objects(newest, "messages")?.[0];
  const from_message_id = Math.floor((TdJson.integer(last, "id") ?? 0) / 2);
  const found = await client.query({ "@type": "getChatHistory", from_message_id, ...end });
  return TdJson.integer(TdJson.objects(found, "messages")?.[0], "id") ?? from_message_id;
}

async function returnToLatest(): Promise<void> {
  const isAtEnd = () => list()!.scrollHeight - list()!.clientHeight - list()!.scrollTop < 1;
  for (let turn = 0; turn < 300 && !isAtEnd(); turn++) {
    document.querySelector<HTMLElement>("section[aria-label] ~ div button")?.click();
    await painted();
  }
}

const speed = 400;

/** Through the history as quickly as a wheel that never rests: up, while it loads, and down and up again. */
async function scroll(): Promise<Scrolled> {
  const view = list()!;
  const seen = new WeakSet<Element>();
  const memory: number[] = [];
  let messages = 0;
  let mostNodes = 0;
  let worstShift = 0;
  let rests = 0;
  let followed: { readonly row: Element; readonly top: number } | undefined;
  await frames(() => {
    const drawn = rows();
    for (const row of drawn) {
      if (!seen.has(row)) messages++;
      seen.add(row);
    }
    if (followed?.row.isConnected)
      worstShift = Math.max(worstShift, Math.abs(followed.row.getBoundingClientRect().top - followed.top));
    const row = drawn.find((element) => element.getBoundingClientRect().top > 60);
    // Near the very top the browser goes only as far as there is something.
    const isFree = view.scrollTop > 3 * speed;
    followed = row && isFree ? { row, top: row.getBoundingClientRect().top + speed } : undefined;
    rests = view.scrollTop === 0 ? rests + 1 : 0;
    view.scrollTop -= speed;
    if (messages > messagesToScroll / 5 && memory.length === 0) memory.push(usedMemory());
    return messages < messagesToScroll && rests < 600;
  });
  const start = performance.now();
  let longTasks = 0;
  const observer = new PerformanceObserver((tasks) => {
    longTasks += tasks.getEntries().length;
  });
  observer.observe({ type: "longtask" });
  const times = { longestFrame: 0, longFrames: 0 };
  let stepsDown = 0;
  for (const step of [speed, -speed]) {
    const pass = await frames(() => {
      if (step > 0) stepsDown++;
      // At the top older messages come as quickly as one scrolls: the way up would never end.
      else if (stepsDown-- === 0) return false;
      mostNodes = Math.max(mostNodes, document.querySelectorAll("*").length);
      const before = view.scrollTop;
      view.scrollTop += step;
      return view.scrollTop !== before;
    });
    times.longestFrame = Math.max(times.longestFrame, pass.longestFrame);
    times.longFrames += pass.longFrames;
  }
  const seconds = (performance.now() - start) / 1000;
  observer.disconnect();
  return {
    messages,
    mostNodes,
    worstShift,
    seconds,
    longTasks,
    memory: [memory[0] ?? 0, usedMemory()],
    ...times,
  };
}

/** Only Chromium tells. */
function usedMemory(): number {
  const { memory } = performance as unknown as { memory?: { usedJSHeapSize: number } };
  return (memory?.usedJSHeapSize ?? 0) / 2 ** 20;
}

/** Typing, reactions and files, a thousand a second, in this chat. */
async function watchStorm(client: TdClient): Promise<Storm> {
  const changed = new Set<Element>();
  const observer = new MutationObserver((changes) => {
    for (const { target } of changes) {
      const element = target instanceof Element ? target : target.parentElement;
      const row = element?.closest("[data-bubble-row]");
      if (row) changed.add(row);
    }
  });
  observer.observe(list()!, { subtree: true, childList: true, characterData: true, attributes: true });
  const start = performance.now();
  let isOver = false;
  void client.query({ "@type": "testGetDifference" }).then(() => {
    isOver = true;
  });
  const times = await frames(() => !isOver);
  observer.disconnect();
  return {
    ...times,
    seconds: (performance.now() - start) / 1000,
    changedRows: changed.size,
    rows: rows().length,
  };
}
