import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { make } from "../core/make.ts";
import type { Mention } from "../core/schema.ts";
import { Chats } from "./Chats.ts";
import type { Files } from "./Files.ts";
import type { PhoneCall } from "./PhoneCall.ts";
import { ReadMarks } from "./ReadMarks.ts";
import { Stickers } from "./Stickers.ts";
import { Stories } from "./Stories.ts";
import { initialSessions } from "./sessions.ts";
import { UntoldDrafts } from "./UntoldDrafts.ts";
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
  readonly untoldDrafts: UntoldDrafts;
  /** What the library wrote down to ask Telegram for, however often it ends before there is an answer. */
  readonly toDo = new Set<() => void>();
  readonly stickers: Stickers;
  readonly stories = new Stories();

  readonly privacy = new Map<string, td.userPrivacySettingRules>();
  readonly calls = new Map<number, PhoneCall>();
  sessions: td.session[];
  /** After so many days without use a session ends. */
  sessionDays = 183;
  /** Seconds after which messages of new chats vanish. */
  autoDeleteTime = 0;
  /** What happened on the servers while the line was cut. */
  readonly missed: (() => void)[] = [];

  constructor(
    me: number,
    readonly files: Files,
    /** The library that shows it to a program. */
    public account: Account,
  ) {
    const emit = (update: td.Update) => this.emit(update);
    this.users = new Users(me, emit);
    this.chats = new Chats(this.users, emit);
    this.untoldDrafts = new UntoldDrafts(this.chats);
    this.readMarks = new ReadMarks(this.chats, (milliseconds, run) => this.account.later(milliseconds, run));
    this.stickers = new Stickers(files);
    this.sessions = initialSessions(this.now());
    for (const scope of scopes) this.chats.scopes.set(scope, openScope);
  }

  /** Seconds since 1970. */
  now(): number {
    return this.account.now();
  }

  emit(update: td.Update): void {
    this.account.emit(update);
  }

  /**
   * The library has ended, and its next run shows the same world: it has told nothing yet, and numbers what waits anew.
   * Gives what is still to be sent, now or on its day.
   */
  beginAnew(account: Account): readonly td.message[] {
    this.account.setWorld(null);
    this.account = account;
    this.users.forgetTold();
    this.chats.forgetTold();
    this.readMarks.forgetLate();
    this.files.numberAnew();
    return [...this.chats.all].flatMap((chat) => chat.beginAnew());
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
