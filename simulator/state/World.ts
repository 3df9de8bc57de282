import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import type { Mention } from "../core/schema.ts";
import type { Chat } from "./Chat.ts";
import { Chats } from "./Chats.ts";
import type { Files } from "./Files.ts";
import type { PhoneCall } from "./PhoneCall.ts";
import { ReadMarks } from "./ReadMarks.ts";
import { Stickers } from "./Stickers.ts";
import { Stories } from "./Stories.ts";
import { initialSessions } from "./sessions.ts";
import { Users } from "./Users.ts";

type Scope = td.NotificationSettingsScope["@type"];

const scopes: readonly Scope[] = [
  "notificationSettingsScopePrivateChats",
  "notificationSettingsScopeGroupChats",
  "notificationSettingsScopeChannelChats",
];

const openScope: td.scopeNotificationSettings = make<td.scopeNotificationSettings>({
  "@type": "scopeNotificationSettings",
  sound_id: "-1",
  show_preview: true,
  use_default_mute_stories: true,
  story_sound_id: "-1",
  show_story_poster: true,
});

/** All that a signed-in account can see. */
export class World {
  readonly users: Users;
  readonly chats: Chats;
  readonly readMarks: ReadMarks;
  readonly stickers: Stickers;
  readonly stories = new Stories();

  readonly privacy = new Map<string, td.userPrivacySettingRules>();
  readonly calls = new Map<number, PhoneCall>();
  sessions: td.session[];
  /** After so many days without use a session ends. */
  sessionDays = 183;
  /** Seconds after which messages of new chats vanish. */
  autoDeleteTime = 0;
  /** Chats that the user opened from a search, the newest first. */
  recentlyFound: Chat[] = [];

  constructor(
    me: number,
    readonly files: Files,
    /** Seconds since 1970. */
    readonly now: () => number,
    readonly emit: (update: td.Update) => void,
    later: (milliseconds: number, run: () => void) => void,
  ) {
    this.users = new Users(me, emit);
    this.chats = new Chats(this.users, emit);
    this.readMarks = new ReadMarks(this.chats, later);
    this.stickers = new Stickers(files);
    this.sessions = initialSessions(now());
    for (const scope of scopes) this.chats.scopes.set(scope, openScope);
  }

  get me(): td.user {
    return this.users.get(this.users.me);
  }

  useSticker(id: string): void {
    const { stickers } = this;
    stickers.use(id);
    const sticker_ids = stickers.recent.flatMap((recent) => stickers.find(recent)?.sticker.id ?? []);
    this.emit({ "@type": "updateRecentStickers", is_attached: false, sticker_ids });
  }

  /** Whatever is named to the program must have been announced before. */
  announce(kind: Mention, id: number): void {
    if (id === 0) return;
    if (kind === "user") this.users.announce(id);
    else if (kind === "chat") this.chats.announce(id);
    else this.chats.announceGroup(kind, id);
  }
}
