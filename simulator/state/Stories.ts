import type * as td from "../../protocol/generated/td.ts";

interface Shelf {
  readonly stories: readonly td.story[];
  readonly lastRead: number;
}

/** What chats show for a day, the oldest first, and how far the user has seen it. */
export class Stories {
  private readonly shelves = new Map<number, Shelf>();
  /** Chats whose stories the program was told of. */
  private readonly told = new Set<number>();

  add(story: td.story): void {
    const { stories, lastRead } = this.shelves.get(story.poster_chat_id) ?? { stories: [], lastRead: 0 };
    this.shelves.set(story.poster_chat_id, { stories: [...stories, story], lastRead });
  }

  find(chatId: number, id: number): td.story | undefined {
    return this.shelves.get(chatId)?.stories.find((story) => story.id === id);
  }

  /** False when they were seen before. */
  read(chatId: number, id: number): boolean {
    const shelf = this.shelves.get(chatId);
    if (!shelf || id <= shelf.lastRead) return false;
    this.shelves.set(chatId, { ...shelf, lastRead: id });
    return true;
  }

  /** The next chats that the program doesn't know of. */
  tellMore(count: number): readonly td.chatActiveStories[] {
    const next = [...this.shelves.keys()]
      .filter((chatId) => !this.told.has(chatId))
      .map((chatId) => this.of(chatId))
      .sort((a, b) => b.order - a.order || b.chat_id - a.chat_id)
      .slice(0, count);
    for (const { chat_id } of next) this.told.add(chat_id);
    return next;
  }

  of(chat_id: number): td.chatActiveStories {
    const { stories, lastRead } = this.shelves.get(chat_id) ?? { stories: [], lastRead: 0 };
    return {
      "@type": "chatActiveStories",
      chat_id,
      list: stories.length > 0 ? { "@type": "storyListMain" } : undefined,
      order: orderOf(stories.at(-1), lastRead),
      can_be_archived: true,
      max_read_story_id: lastRead,
      stories: stories.map(({ id, date, content }) => ({
        "@type": "storyInfo",
        story_id: id,
        date,
        is_for_close_friends: false,
        is_live: content["@type"] === "storyContentLive",
      })),
    };
  }
}

/** TDLib puts those with something new before all others. */
const orderOf = (newest: td.story | undefined, lastRead: number) =>
  newest ? newest.date + (newest.id > lastRead ? 2 ** 35 : 0) : 0;
