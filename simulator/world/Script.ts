/*
 * Writes hand-made messages into the store of a chat, in order and with rising dates. It keeps a
 * clock in seconds that say moves by the pause and wait moves by minutes, and the ids of what was
 * said, so that later lines can refer to earlier ones through idAt.
 */
import type * as td from "../../protocol/generated/td.ts";
import { textContent } from "../content/contentOf.ts";
import type { Chat } from "../state/Chat.ts";
import type { World } from "../state/World.ts";
import { formatted } from "../text/markup.ts";
import { fromUser, message } from "./message.ts";
import { idOf, type PersonKey } from "./people.ts";

type Speaker = PersonKey | "me" | number;

/** Writes messages into a chat one after the other, a little later each time. */
export class Script {
  private date: number;
  private readonly ids: number[] = [];

  constructor(
    private readonly world: World,
    readonly chat: Chat,
    startedMinutesAgo: number,
    private readonly pause = 70,
  ) {
    this.date = world.now() - startedMinutesAgo * 60;
  }

  /** The id of a message by its place; negative places count from the end. */
  idAt(index: number): number {
    return this.ids.at(index) as number;
  }

  userId(speaker: Speaker): number {
    if (speaker === "me") return this.world.users.me;
    return typeof speaker === "number" ? speaker : idOf(speaker);
  }

  say(speaker: Speaker, what: string | td.MessageContent, fields: Partial<td.message> = {}): td.message {
    const user = this.userId(speaker);
    const id = this.chat.nextServerMessageId();
    // Stays at least 20 seconds in the past, however long the script or its waits are. A script
    // that starts 1 minute ago with a pause of 70 would reach now + 10 and is held at now - 20;
    // further messages then share that date.
    this.date = Math.min(this.date + this.pause, this.world.now() - 20);
    // The given fields come last and so override what is worked out here, for instance the sender
    // or the date.
    const said = message({
      id,
      chat_id: this.chat.id,
      sender_id: fromUser(user),
      date: this.date,
      is_outgoing: user === this.world.users.me,
      content: typeof what === "string" ? textContent(this.world, formatted(what)) : what,
      ...fields,
    });
    this.chat.messages.put(said);
    this.ids.push(id);
    return said;
  }

  /** Time passes. */
  wait(minutes: number): void {
    this.date += minutes * 60;
  }
}
