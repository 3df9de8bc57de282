import type * as td from "../../protocol/generated/td.ts";
import type { Mention } from "../core/schema.ts";
import { Chats } from "./Chats.ts";
import type { Files } from "./Files.ts";
import { Stickers } from "./Stickers.ts";
import { Users } from "./Users.ts";

export type Scope = td.NotificationSettingsScope["@type"];

/** All that a signed-in account can see. */
export class World {
  readonly users: Users;
  readonly chats: Chats;
  readonly stickers: Stickers;
  readonly scopes = new Map<Scope, td.scopeNotificationSettings>();

  constructor(
    me: number,
    readonly files: Files,
    /** Seconds since 1970. */
    readonly now: () => number,
    readonly emit: (update: td.Update) => void,
  ) {
    this.users = new Users(me, emit);
    this.chats = new Chats(this.users, emit);
    this.stickers = new Stickers(files);
  }

  get me(): td.user {
    return this.users.get(this.users.me);
  }

  /** Whatever is named to the program must have been announced before. */
  announce(kind: Mention, id: number): void {
    if (id === 0) return;
    if (kind === "user") this.users.announce(id);
    else if (kind === "chat") this.chats.announce(id);
    else this.chats.announceGroup(kind, id);
  }
}
