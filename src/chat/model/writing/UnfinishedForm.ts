import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { Unfinished } from "../../../tdlib/Unfinished.ts";
import { conversationKey } from "../conversationKey.ts";
import type { FormContents } from "./FormContents.ts";
import { formReaders } from "./formReaders.ts";

/** What the user began to write or to fill in for a chat, until they send it or throw it away. */
export class UnfinishedForm<T extends object> extends Unfinished<T> {
  private readonly uses = new Set<Promise<unknown>>();

  /** Something was left behind, and is neither on screen nor on its way. */
  get isWaiting(): boolean {
    return this.uses.size === 0 && this.content !== undefined;
  }

  /** Until the work ends, nobody else goes on with the form. */
  async use<R>(work: () => Promise<R>): Promise<R> {
    const use = work();
    this.uses.add(use);
    try {
      return await use;
    } finally {
      this.uses.delete(use);
      this.notifyListeners();
    }
  }

  /**
   * What is being sent is kept by whoever sends it: a page that ends meanwhile must not have it twice. When that fails
   * or gives false, it is unfinished again.
   */
  async handOver(send: () => Promise<boolean>): Promise<boolean> {
    const { content } = this;
    let isTaken = false;
    try {
      const sending = send();
      this.keep(undefined);
      isTaken = await sending;
      return isTaken;
    } finally {
      if (!isTaken) this.keep(content);
    }
  }

  /**
   * As soon as nobody uses it, it waits there: its place is gone. Where there is one already, a list becomes longer;
   * anything else follows once the user has done with that.
   */
  async moveTo(other: UnfinishedForm<T>): Promise<void> {
    const move = () => {
      const { content } = this;
      const { content: present } = other;
      const isList = Array.isArray(content) && Array.isArray(present);
      if (this.uses.size > 0 || (content && !isList && (present || other.uses.size > 0))) return;
      following.dispose();
      if (!content) return;
      this.keep(undefined);
      other.keep(isList ? ([...present, ...content] as object as T) : content);
    };
    const following = other.addListener(move);
    // Whoever looks there meanwhile waits for it.
    await other.use(() => this.whenFree());
  }

  /** Resolves once it is neither on screen nor on its way. */
  async whenFree(): Promise<void> {
    while (this.uses.size > 0) await Promise.allSettled(this.uses);
  }
}

/** Where something was left: in a chat, in one of its topics, or at a message there. */
interface Place {
  readonly chatId: number;
  readonly topicId?: number;
  readonly messageId?: number;
}

const root = "unfinishedForm";

const forms = perAccount(
  (td: TdAccount, key: string, kind: keyof FormContents) =>
    new UnfinishedForm<object>(td, key, formReaders[kind]),
);

/** There is one of each kind for a chat or topic, or for a message in it. */
export function unfinishedForm<K extends keyof FormContents>(
  td: TdAccount,
  kind: K,
  { chatId, topicId, messageId }: Place,
): UnfinishedForm<FormContents[K]> {
  const key = [root, kind, conversationKey(chatId, topicId), messageId ?? []].flat().join(".");
  return forms(td, key, kind) as unknown as UnfinishedForm<FormContents[K]>;
}

/** All places where the user left something of that kind. */
export function unfinishedPlaces(td: TdAccount, kind: keyof FormContents): readonly Place[] {
  const prefix = `${root}.${kind}.`;
  const keys = td.preferences.keys().filter((key) => key.startsWith(prefix));
  const places = keys.map((key) => {
    const [conversation = "", message] = key.slice(prefix.length).split(".");
    const [chatId = 0, topicId] = conversation.split("/").map(Number);
    return { chatId, topicId, messageId: message === undefined ? undefined : Number(message) };
  });
  // What another version left can't be opened.
  return places.filter((place) => unfinishedForm(td, kind, place).content);
}
