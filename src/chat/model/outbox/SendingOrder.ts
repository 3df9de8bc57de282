import type { Message } from "../../../../protocol/generated/td.ts";
import { reportError } from "../../../base/reportError.ts";
import { missedTime } from "../../../l10n/refusalText.ts";
import { senderId } from "../../../records/senderId.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import type { PrepareLocalMedia } from "../ChatModelServices.ts";
import type { MessageContentInput } from "../sending/contents.ts";
import { localPaths } from "../sending/localContent.ts";
import { findEntities, groupsOf, isReady, makeReady, pickedPaths } from "../sending/mediaParts.ts";
import type { Answers } from "./Answers.ts";
import { deleteReplaced } from "./deleteReplaced.ts";
import { deleteSpareFiles } from "./deleteSpareFiles.ts";
import type { EarlierRun } from "./earlierRun/EarlierRun.ts";
import { isDue } from "./isDue.ts";
import type { MovedGroup } from "./movedGroup/MovedGroup.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";
import type { OutboxList } from "./OutboxList.ts";
import { outboxRequest } from "./outboxRequest.ts";
import type { Speaker } from "./Speaker.ts";
import type { UnderWay } from "./UnderWay.ts";

interface Helpers {
  readonly answers: Answers;
  readonly earlierRun: EarlierRun;
  readonly movedGroup: MovedGroup;
  readonly speaker: Speaker;
  readonly underWay: UnderWay;
}

/**
 * Asks TDLib for everything that waits, in its order. It stops only when something has to be made ready or found out
 * first, and for good when the library dies: the next run goes on.
 */
export class SendingOrder {
  private isBusy = false;
  /** What TDLib is asked for as soon as the disk has it. */
  private readonly beingSaved = new Map<OutboxEntry, Promise<void>>();

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly list: OutboxList,
    private readonly prepare: PrepareLocalMedia | undefined,
    private readonly to: Helpers,
  ) {}

  goOn(): void {
    const { earlierRun, movedGroup, speaker } = this.to;
    while (!this.isBusy) {
      const next = this.list.entries.find(({ state }) => state === "waiting");
      if (earlierRun.isUnsure) void this.pause(earlierRun.findOut());
      else if (movedGroup.hasLeftovers) void this.pause(movedGroup.moveLeftovers());
      else if (!next && speaker.chosen) void this.pause(this.speakAsChosen());
      else if (!next) return;
      else if (this.canAsk(next)) this.ask(next);
      else void this.pause(this.makeReady(next));
    }
  }

  /** Whether TDLib may know of it. */
  mayBeAtLibrary(entry: OutboxEntry): boolean {
    const { state, after } = entry;
    if (state === "asked") return !this.beingSaved.has(entry);
    return state === "failed" || (state === "unsure" && after !== undefined);
  }

  private async pause(task: Promise<void>): Promise<void> {
    this.isBusy = true;
    try {
      await task;
    } catch (error) {
      if (error instanceof TdLostError) return;
      reportError(error);
    }
    this.isBusy = false;
    this.goOn();
  }

  private canAsk({ isPlain, sendAs, parts }: OutboxEntry): boolean {
    const { speaker } = this.to;
    const isSpeaker = sendAs ? speaker.isSpeakingAs(sendAs) : !speaker.chosen;
    return !isPlain && isSpeaker && this.list.newest !== undefined && parts.every(isReady);
  }

  private async speakAsChosen(): Promise<void> {
    await this.whenHandedOver();
    await this.to.speaker.speakAsChosen().catch((error) => {
      // Whoever chose hears of a refusal.
      if (error instanceof TdLostError) throw error;
    });
  }

  /** Resolves when nothing is about to be asked for any more. */
  private async whenHandedOver(): Promise<void> {
    await Promise.all(this.beingSaved.values());
  }

  private async makeReady(entry: OutboxEntry): Promise<void> {
    const spare: string[] = [];
    const parts = [...entry.parts];
    try {
      // One at a time: large pictures take much memory while they are made smaller.
      for (const part of parts) {
        await deleteReplaced(this.td, this.chatId, part);
        const picked = pickedPaths(part);
        await makeReady(part, entry, this.prepare);
        const used = localPaths(part.content);
        spare.push(...picked.filter((path) => !used.includes(path)));
      }
      if (entry.isPlain) {
        for (const part of parts) await findEntities(part, this.td);
        entry.isPlain = undefined;
      }
      if (this.list.newest === undefined) {
        const chat = await this.td.query({ "@type": "getChat", chat_id: this.chatId });
        this.list.noteNewest(chat.last_message?.id ?? 0);
      }
      const speaker = entry.sendAs ?? this.to.speaker.chosen;
      if (speaker && !this.to.speaker.isSpeakingAs(speaker)) {
        await this.whenHandedOver();
        await this.to.speaker.speakAs(speaker);
      }
      entry.sendAs = speaker;
      if (this.list.entries.includes(entry)) this.split(entry);
      else this.to.answers.settle(entry, false);
    } catch (error) {
      await this.checkLibrary(entry);
      if (this.list.entries.includes(entry)) this.to.answers.refuse(entry, error);
    }
    for (const part of parts) if (!entry.parts.includes(part)) spare.push(...localPaths(part.content));
    // Copies of private pictures that nobody will send.
    void deleteSpareFiles(spare, this.list);
  }

  /** When the host dies, files may fail before TDLib does. */
  private async checkLibrary(entry: OutboxEntry): Promise<void> {
    try {
      await this.td.query({ "@type": "getChat", chat_id: this.chatId });
    } catch (error) {
      if (!(error instanceof TdLostError)) return;
      // Some of its files may be other ones by now.
      this.list.changed();
      this.to.answers.settle(entry, true);
      throw error;
    }
  }

  /** A file may have turned out to be of a kind that goes into no album with the others. */
  private split(entry: OutboxEntry): void {
    if (entry.forwarded) return;
    const [first = entry.parts, ...rest] = groupsOf(entry.parts, ({ content }) => content["@type"]);
    if (rest.length === 0) return;
    entry.parts = [...first];
    const others = rest.map((parts) => ({ ...entry, parts: [...parts], replyTo: undefined }));
    this.list.add(others, entry);
  }

  private ask(entry: OutboxEntry): void {
    // It was to go out while there was no line, or no program: nobody knows whether it still makes sense.
    if (entry.sendDate !== undefined && entry.date < entry.sendDate && isDue(entry, this.td.clock)) {
      this.to.answers.refuseLate(entry, missedTime);
      return;
    }
    entry.state = "asked";
    entry.after = this.list.newest;
    entry.reason = undefined;
    this.list.changed();
    void this.handOver(entry);
  }

  /** TDLib is asked once the disk has it. */
  private async handOver(entry: OutboxEntry): Promise<void> {
    const saved = this.list.whenSaved();
    this.beingSaved.set(entry, saved);
    await saved;
    this.beingSaved.delete(entry);
    // Another device has chosen somebody else meanwhile.
    if (entry.sendAs && !this.to.speaker.isSpeakingAs(entry.sendAs)) {
      entry.state = "waiting";
      this.list.changed();
      this.goOn();
      return;
    }
    this.askToSend(entry).then(
      (strange) => {
        if (strange.length > 0) this.takeBack(strange, entry);
        else this.to.answers.settle(entry, true);
      },
      (error) => {
        // Nobody knows whether it was in time: the next run finds out.
        if (error instanceof TdLostError) this.to.answers.settle(entry, true);
        else this.to.answers.refuse(entry, error);
      },
    );
  }

  /** Another device chose a name in that moment: what bears it is taken back, and goes out under the one that was seen. */
  private takeBack(messages: readonly Message[], entry: OutboxEntry): void {
    const { list, td } = this;
    const { underWay } = this.to;
    const parts = entry.parts.map((part) => ({ ...part, takenBackAt: td.clock.now }));
    list.add([{ ...entry, sendAs: messages[0]!.sender_id, parts }], entry);
    for (const part of entry.parts) part.id = undefined;
    entry.state = "waiting";
    list.changed();
    for (const message of messages) {
      const part = parts.find(({ id }) => id === message.id);
      // Whoever shows the chat takes it out at once.
      if (part) underWay.named.add({ part, message });
      void underWay.deleteMessage(message.id);
    }
    this.goOn();
  }

  /** Gives the messages that TDLib made of it if they bear another name than they should. */
  private async askToSend(entry: OutboxEntry): Promise<readonly Message[]> {
    const { parts, forwarded, sendAs, stars } = entry;
    // The user took it back meanwhile.
    if (parts.length === 0) return [];
    const { asked, named } = this.to.underWay;
    const sendingId = asked.add(parts);
    try {
      const answer = await outboxRequest(this.td, this.chatId, entry, sendingId);
      const messages: readonly (Message | null)[] =
        answer["@type"] === "message" ? [answer] : answer.messages;
      for (const message of messages) {
        const part = message && asked.partOf(message);
        if (part) named.add({ part, message });
      }
      // In the place of a message that it didn't forward, TDLib answers with nothing.
      const missing = parts.filter((_, index) => messages[index] === null);
      if (forwarded && missing.length > 0) {
        // The others were named in their order, as if none was missing.
        for (const [index, part] of parts.entries()) part.id = messages[index]?.id;
        await this.leaveOutDeleted(entry, missing);
      }
      // Nobody pays twice.
      const mayBeAnew = stars === 0 && this.list.entries.includes(entry) && !parts.some(isTakenBack);
      if (!mayBeAnew || !sendAs || this.to.speaker.isSpeakingAs(sendAs)) return [];
      return messages.filter(
        (message) => message && senderId(message.sender_id) !== senderId(sendAs),
      ) as Message[];
    } finally {
      asked.remove(sendingId);
    }
  }

  /** Fails when a message that wasn't forwarded still exists. */
  private async leaveOutDeleted(entry: OutboxEntry, missing: readonly OutboxPart[]): Promise<void> {
    for (const { content } of missing)
      if (await isThere(this.td, content)) throw new TdError(400, "Message can't be forwarded");
    for (const part of missing) this.list.removePart(entry, part);
    this.list.changed();
  }
}

const isTakenBack = ({ takenBackAt }: OutboxPart) => takenBackAt !== undefined;

/** Whether the message that is to be forwarded still exists. */
async function isThere(td: TdAccount, content: MessageContentInput): Promise<boolean> {
  if (content["@type"] !== "inputMessageForwarded") return false;
  const { from_chat_id: chat_id, message_id } = content;
  try {
    await td.query({ "@type": "getMessage", chat_id, message_id });
    return true;
  } catch (error) {
    if (error instanceof TdLostError) throw error;
    return false;
  }
}
