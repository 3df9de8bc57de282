/*
 * Lives a day that can be repeated from its seed, and compares what the program shows with what it
 * ought to show. `start` comes first, then `step` as often as wanted, and `end` last. A step picks
 * a deed, which changes the simulated account or the program and notes in `readings` what the user
 * has read; then the counts get some time to agree. The deeds share `open`, `night`, `delivered`
 * and `knowsTopics`, and while the line is down nothing is compared.
 */
import { delay, withTimeout } from "../../../src/base/timing.ts";
import { ChatViewModel } from "../../../src/chat/model/ChatViewModel.ts";
import { messageIdStep } from "../../../src/tdlib/messageIdStep.ts";
import { settled } from "../../chat/SimulatedAccount.ts";
import { SeededWalk } from "../../support/SeededWalk.ts";
import { smallTown } from "../../telegram/smallTown.ts";
import { patienceFor } from "../../telegram/walk/patienceFor.ts";
import { addForum } from "../../telegram/world/addForum.ts";
import type { ServerChat } from "../../telegram/world/ServerChat.ts";
import type { ServerMessage } from "../../telegram/world/ServerMessage.ts";
import { deeds } from "./deeds.ts";
import { LibraryProgram } from "./LibraryProgram.ts";
import { type Place, Readings } from "./Readings.ts";

const folderId = 7;

/** Somebody reads for a day, openly and in secret, while others write and delete, and their phone reads as well. */
export class CountedDay extends SeededWalk {
  /**
   * Has to stay the first field, since the initial values below are taken from it in order.
   */
  private readonly town = smallTown();
  readonly telegram = this.town.telegram;
  readonly account = this.town.account;
  readonly others = this.town.others;
  readonly forum = addForum(this.account, 603, [this.town.ana.id, this.town.bob.id]).forum;
  readonly writers = [this.town.ana.id, this.town.bob.id];
  readonly chats = [this.town.ana, this.town.group, this.town.club, this.town.news, this.forum];
  readonly readings = new Readings(this.account);
  readonly ghostMode = { suppressReadReceipts: false };
  readonly program = new LibraryProgram(this.account);
  /** Read, or heard of one by one. Whatever else others delete may go on counting. */
  readonly delivered = new Set<ServerMessage>();
  /**
   * Set while the line is down; its `end` brings the line back.
   */
  night: { end: () => void } | null = null;
  open: (Place & { readonly model: ChatViewModel }) | undefined;
  /** The user has looked at the forum's topics, and nothing was missed since. */
  knowsTopics = false;
  /** How long the program may take until it counts what Telegram has. */
  private readonly patienceMs = 8000;
  /**
   * Makes every new text of a day different, so that a text in a report points to one message.
   */
  private wordCount = 0;

  /**
   * The forum stands here as its topics only. Whoever means the forum as a whole adds it.
   */
  get places(): readonly Place[] {
    const topics = [...this.forum.topics.values()].map((topic) => ({ chat: this.forum, topic }));
    return [...this.chats.filter((chat) => chat !== this.forum).map((chat) => ({ chat })), ...topics];
  }

  /** Rather where the user is. */
  somePlace(): Place {
    // Drawn even when it isn't used, so that a step takes the same number of draws whether or not
    // a conversation is open.
    const elsewhere = this.pick(this.places);
    return this.random() < 0.3 ? (this.open ?? elsewhere) : elsewhere;
  }

  upTo(most: number): number {
    // From 1 to `most`: with 5, a draw of 0 gives 1 and a draw of 0.99 gives 5.
    return 1 + Math.floor(this.random() * most);
  }

  newWords(): string {
    this.wordCount += 1;
    return `m${this.wordCount}`;
  }

  nameOf({ chat, topic }: Place): string {
    return topic?.title ?? (chat.info.title || this.account.people.get(chat.id)!.firstName);
  }

  async start(): Promise<void> {
    const { account, forum } = this;
    const title = { _: "textWithEntities", text: "Some" } as const;
    const include_peers = [{ _: "inputPeerChannel", channel_id: forum.id, access_hash: 0 }] as const;
    // Has to be there before the program starts and fetches its folders. `compare` expects exactly
    // these chats in it: the people and the forum.
    account.folders.push({ _: "dialogFilter", id: folderId, title, contacts: true, include_peers });
    // What lies below Telegram's marks at the beginning counts as read on another device.
    for (const place of this.places)
      this.readings.read(place, "elsewhere", (place.topic ?? place.chat).readInbox);
    await this.startProgram();
  }

  async startProgram(): Promise<void> {
    this.knowsTopics = false;
    for (const place of this.places) this.countOnly(place);
    await this.program.start();
    // The library refuses until it knows who is signed in.
    while (!(await this.program.account.chats.loadAll("main", () => true))) await delay(20);
  }

  /** Only how much is unread there has been told. Nobody tells which of it is deleted. */
  countOnly(place: Place): void {
    // "others delete" takes only messages in `delivered`, so what is removed here stays undeleted
    // until the user has read it on a later day of the program or for good.
    for (const message of this.readings.unread(place)) this.delivered.delete(message);
  }

  enter(place: Place): void {
    this.leave();
    const { chat, topic } = place;
    const { account } = this.program;
    const services = { ghostMode: this.ghostMode };
    const model = new ChatViewModel({ chatId: chat.chatId, topicId: topic?.id, account, services });
    model.onAppear();
    this.open = { ...place, model };
    if (this.ghostMode.suppressReadReceipts) return;
    // Opening a chat outside ghost mode also tells Telegram what was read there in secret. Without
    // a line that isn't certain, and "perhaps openly" is a reading that `compareMarks` holds to
    // nothing.
    this.readings.confess(place, this.night ? "perhaps openly" : "openly");
  }

  leave(): void {
    this.open?.model.onDisappear();
    this.open?.model.dispose();
    this.open = undefined;
  }

  /** Does one thing, which is the same whatever was done before, and tells what is counted wrongly then. */
  async step(number: number): Promise<readonly string[]> {
    // Puts the walk at a place of its own for each step: step 7 draws from 7000 on, whatever the
    // steps before it have used.
    this.draws = number * 1000;
    // A deed stands in the list as often as its weight, so one with `often: 6` is six times as
    // likely as one without. Adding a deed or changing a weight changes what the numbered steps of
    // known days do.
    const deed = this.pick(deeds.flatMap((one) => Array<typeof one>(one.often ?? 1).fill(one)));
    // Being async, it turns an error thrown at once into a rejection, and a plain answer into a
    // promise.
    const act = async () => deed.act(this);
    const what = await withTimeout(act(), patienceFor(60_000), `${number}: ${deed.name}, without an end`);
    if (what !== undefined) this.note(`${number}: ${deed.name} ${what}`);
    // A deed that couldn't be done isn't noted, but the counts are compared all the same.
    return this.night ? [] : this.settle();
  }

  /** Waits until nothing wrong is found any more, or gives what is still wrong at last. */
  private async settle(): Promise<readonly string[]> {
    const limit = Date.now() + patienceFor(this.patienceMs);
    for (;;) {
      // Compares before looking at the clock, so there is at least one comparison, and the first
      // one without findings ends the wait.
      const found = this.compare();
      if (found.length === 0 || Date.now() > limit) return found;
      await delay(20);
    }
  }

  private compare(): readonly string[] {
    const { account, client } = this.program;
    // The forum as a whole has a mark of its own, so it is checked besides its topics.
    const found = [...this.places, { chat: this.forum }].flatMap((place) =>
      this.readings.compareMarks(place),
    );
    const expect = (what: string, shown: number | undefined, least: number, most = least) => {
      if (shown === undefined || shown < least || shown > most)
        found.push(`${what} shows ${shown} and not ${least === most ? least : `${least} to ${most}`}`);
    };
    // A chat that the program doesn't know counts as 0.
    const countOf = ({ chatId }: ServerChat) => account.chats.find(chatId)?.unreadCount ?? 0;
    for (const chat of this.chats) {
      const { length: unread } = this.readings.unread({ chat });
      const isVague = chat === this.forum && !this.knowsTopics;
      const { length: most } = isVague ? this.readings.unreadWithoutTopics(chat) : { length: unread };
      // Until the topics are known, the forum may show anything between the two ways of counting,
      // whichever is larger: with 5 and 8, from 5 to 8. Otherwise both ends are the same and the
      // count has to be exact.
      expect(this.nameOf({ chat }), countOf(chat), Math.min(unread, most), Math.max(unread, most));
      if (account.chats.find(chat.chatId)?.lastMessageId !== chat.newest!.id * messageIdStep)
        found.push(`${this.nameOf({ chat })} doesn't end with "${chat.newest!.text}"`);
    }
    if (this.knowsTopics)
      for (const topic of this.forum.topics.values()) {
        const place = { chat: this.forum, topic };
        const shown = account.topics.of(this.forum.chatId).find(topic.id)?.unreadCount;
        expect(this.nameOf(place), shown, this.readings.unread(place).length);
      }
    const expectSum = (
      name: string,
      chats: readonly ServerChat[],
      [messages, unread]: readonly (number | undefined)[],
    ) => {
      // Adds up what the program shows for the single chats, not what `readings` has, so this
      // checks that sums and rows agree. Muted chats are left out: rows with 3, 0 and 2 make 5
      // messages in 2 chats.
      const counts = chats.filter(({ mutedUntil }) => !mutedUntil).map(countOf);
      expect(
        `${name} (messages)`,
        messages,
        counts.reduce((sum, count) => sum + count, 0),
      );
      expect(`${name} (chats)`, unread, counts.filter((count) => count > 0).length);
    };
    const { messageCount, chatCount } = client.unreadCountsForActiveSlot();
    expectSum("The badge", this.chats, [messageCount, chatCount]);
    for (const { title, folderId: id, unreadMessageCount, unreadChatCount } of account.chats.filters) {
      // A filter without a folder id stands for all chats; the other is the folder that `start`
      // made.
      const chats = id
        ? this.chats.filter((chat) => chat.kind === "user" || chat === this.forum)
        : this.chats;
      expectSum(title, chats, [unreadMessageCount, unreadChatCount]);
    }
    return found;
  }

  async end(): Promise<void> {
    // The model goes before the program it works on, and the line last.
    this.leave();
    await this.program.dispose();
    this.telegram.line.close();
  }
}

export const whenLoaded = ({ model }: { readonly model: ChatViewModel }): Promise<void> =>
  settled(model, () => model.isInitialLoadDone);
