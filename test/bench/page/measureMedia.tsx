/*
 * Measures the shared media page of one chat in three parts: downloads while the tiles are in
 * view, a slow way down that loads older pictures, and a quick way back up. `frames` times all
 * three and ends each when its condition says so. The page must show its first tiles before the
 * downloads begin, and the way down must be over before the pictures are counted.
 */
import { SharedMediaView } from "../../../src/media/shared/SharedMediaView.tsx";
import { Navigator } from "../../../src/navigation/Navigator.ts";
import { registerPages } from "../../../src/navigation/pageViews.ts";
import type { TdClient } from "../../../src/tdlib/TdClient.ts";
import { findChat } from "./findChat.ts";
import { frames, painted } from "./frames.ts";
import { showPages } from "./showPages.tsx";

interface Frames {
  readonly longestFrame: number;
  readonly longFrames: number;
}

interface Pass extends Frames {
  readonly seconds: number;
  /** Tasks of the main thread over 50 ms. */
  readonly longTasks: number;
}

export interface Media {
  /** While files of all kinds tell how far they are. */
  readonly downloads: Frames & { readonly updates: number };
  /** Down to the oldest picture, and up and down again once all are known. */
  readonly loading: Pass;
  readonly scrolling: Pass;
  readonly pictures: number;
  /**
   * The highest number of elements during the two scrolls; the downloads aren't looked at.
   */
  readonly mostNodes: number;
}

const title = "Photo diary";
/** Pixels a frame. */
const speed = 120;

export async function measureMedia(client: TdClient): Promise<Media> {
  const navigator = new Navigator();
  registerPages({ sharedMedia: async () => SharedMediaView });
  await showPages(client, navigator);
  const chatId = await findChat(client, title);
  void navigator.push("sharedMedia", { chatId, title, initialTab: 0, titleKey: "profileDetailMediaFiles" });
  const tiles = () => document.querySelectorAll("li img").length;
  // Twenty pictures must be in the document before anything is timed; the second after that lets
  // the page settle.
  while (tiles() < 20) await painted();
  await new Promise((resolve) => setTimeout(resolve, 1000));

  const downloads = await watchDownloads(client, chatId);
  let mostNodes = 0;
  const view = document.querySelector("ul")!.parentElement!;
  // Scrolls by `step` every frame until `isOver`, which is asked after the step and so sees the
  // new position. Frames and long tasks are counted for each pass alone, while `mostNodes` carries
  // on from one pass to the next.
  const pass = async (step: number, isOver: () => boolean) => {
    const start = performance.now();
    const tasks: number[] = [];
    const observer = new PerformanceObserver((list) => {
      tasks.push(...list.getEntries().map(({ duration }) => duration));
    });
    observer.observe({ type: "longtask" });
    const times = await frames(() => {
      mostNodes = Math.max(mostNodes, document.querySelectorAll("*").length);
      view.scrollTop += step;
      return !isOver();
    });
    observer.disconnect();
    return { ...times, longTasks: tasks.length, seconds: (performance.now() - start) / 1000 };
  };
  let rests = 0;
  let last = -1;
  const loading = await pass(speed, () => {
    // Standing still once isn't the end, as older pictures may be on their way. More than 120
    // frames in a row without movement are, and any movement starts the count again.
    rests = view.scrollTop === last ? rests + 1 : 0;
    last = view.scrollTop;
    return rests > 120;
  });
  const rows = Number(document.querySelector("li")!.getAttribute("aria-setsize"));
  // A last row that is only partly filled counts as full: 10 rows of 3 columns give 30 pictures.
  const columns = document.querySelector("li > div")!.childElementCount;
  // Goes up 1200 pixels a frame. The browser stops at 0, so the comparison holds even if the last
  // step is shorter.
  const scrolling = await pass(-10 * speed, () => view.scrollTop === 0);
  return { downloads, loading, scrolling, pictures: rows * columns, mostNodes };
}

/** Twenty whole pictures come at once, while their tiles are in view. */
async function watchDownloads(client: TdClient, chat_id: number): Promise<Media["downloads"]> {
  const { messages } = await client.query({
    "@type": "searchChatMessages",
    chat_id,
    limit: 20,
    filter: { "@type": "searchMessagesFilterPhoto" },
  });
  let updates = 0;
  // Listens before the first download is asked for, so that no early update is missed.
  const subscription = client.subscribe().listen((update) => {
    if (update["@type"] === "updateFile") updates += 1;
  });
  let left = 0;
  for (const { content } of messages) {
    // Takes the last size in the list; a message without a photo or a file id is passed over and
    // not waited for.
    const file_id = content["@type"] === "messagePhoto" ? content.photo.sizes.at(-1)?.photo.id : undefined;
    if (!file_id) continue;
    left += 1;
    // A synchronous download is answered when it has ended, not when it begins, which is what lets
    // `left` count the files under way. A limit of 0 means up to the end of the file.
    const whole = { priority: 16, offset: 0, limit: 0, synchronous: true };
    // A download that fails lowers the count too, or the frames would never end.
    void client.query({ "@type": "downloadFile", file_id, ...whole }).finally(() => {
      left -= 1;
    });
  }
  let isOver = false;
  // And the account's other files tell how far they are.
  void client.query({ "@type": "testGetDifference" }).then(() => {
    isOver = true;
  });
  // Goes on until both are over: the last picture and the answer to the storm, whichever comes
  // later.
  const times = await frames(() => left > 0 || !isOver);
  subscription.dispose();
  return { ...times, updates };
}
