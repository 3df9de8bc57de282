import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "./ServerChat.ts";
import type { EventKind } from "./ServerEvent.ts";
import {
  everyRight,
  isInside,
  type Restrictions,
  type ServerMember,
  tlGroupParticipant,
  tlParticipant,
  tlRestrictions,
} from "./ServerMember.ts";
import { generalTopic, newGeneralTopic } from "./ServerTopic.ts";
import { now } from "./time.ts";

type Updates = Written<"Update">[];

/** What somebody does to a group or channel. Each deed gives what its members are told of it. */
export class Administration {
  constructor(
    private readonly account: TelegramAccount,
    private readonly chat: ServerChat,
    private readonly actor: number,
  ) {}

  // What it is

  rename(title: string): Updates {
    const { info } = this.chat;
    this.log("info", {
      _: "channelAdminLogEventActionChangeTitle",
      prev_value: info.title,
      new_value: title,
    });
    info.title = title;
    return [...this.changed(), this.tell({ _: "messageActionChatEditTitle", title })];
  }

  describe(about: string): Updates {
    const { info } = this.chat;
    const prev_value = info.about ?? "";
    this.log("info", { _: "channelAdminLogEventActionChangeAbout", prev_value, new_value: about });
    info.about = about;
    return this.changed();
  }

  setUsername(username: string): Updates {
    const { info } = this.chat;
    const prev_value = info.username ?? "";
    this.log("info", { _: "channelAdminLogEventActionChangeUsername", prev_value, new_value: username });
    info.username = username || undefined;
    return this.changed();
  }

  setPhoto(photo: Written<"Photo"> | undefined): Updates {
    const { info } = this.chat;
    const none = { _: "photoEmpty", id: 0 } as const;
    this.log("info", {
      _: "channelAdminLogEventActionChangePhoto",
      prev_photo: info.photo ?? none,
      new_photo: photo ?? none,
    });
    info.photo = photo;
    const action = photo
      ? ({ _: "messageActionChatEditPhoto", photo } as const)
      : ({ _: "messageActionChatDeletePhoto" } as const);
    return [...this.changed(), this.tell(action)];
  }

  // How one behaves there

  restrictAll(restrictions: Restrictions): Updates {
    const { chat } = this;
    const new_banned_rights = tlRestrictions(restrictions);
    const prev_banned_rights = tlRestrictions(chat.info.restrictions);
    this.log("settings", {
      _: "channelAdminLogEventActionDefaultBannedRights",
      prev_banned_rights,
      new_banned_rights,
    });
    chat.info.restrictions = restrictions;
    chat.version += 1;
    const change = { default_banned_rights: new_banned_rights, version: chat.version };
    return this.announce({ _: "updateChatDefaultBannedRights", peer: chat.peer, ...change });
  }

  slowDown(seconds: number): Updates {
    const { info } = this.chat;
    const prev_value = info.slowModeSeconds ?? 0;
    this.log("settings", {
      _: "channelAdminLogEventActionToggleSlowMode",
      prev_value,
      new_value: seconds,
    });
    info.slowModeSeconds = seconds;
    return this.changed();
  }

  hideHistory(isHidden: boolean): Updates {
    this.log("settings", { _: "channelAdminLogEventActionTogglePreHistoryHidden", new_value: isHidden });
    this.chat.info.hidesHistory = isHidden;
    return this.changed();
  }

  protect(isProtected: boolean): Updates {
    this.log("settings", { _: "channelAdminLogEventActionToggleNoForwards", new_value: isProtected });
    this.chat.info.isProtected = isProtected;
    return this.changed();
  }

  demandJoining(isForMembersOnly: boolean): Updates {
    this.chat.info.isForMembersOnly = isForMembersOnly;
    return this.changed();
  }

  askFirst(asksFirst: boolean): Updates {
    this.chat.info.asksFirst = asksFirst;
    return this.changed();
  }

  /** Posts bear the names of those who write them. */
  sign(isSigned: boolean): Updates {
    this.log("settings", { _: "channelAdminLogEventActionToggleSignatures", new_value: isSigned });
    this.chat.info.isSigned = isSigned;
    return this.changed();
  }

  deleteAfter(seconds: number): Updates {
    const { chat } = this;
    const prev_value = chat.info.autoDeleteSeconds ?? 0;
    this.log("settings", {
      _: "channelAdminLogEventActionChangeHistoryTTL",
      prev_value,
      new_value: seconds,
    });
    chat.info.autoDeleteSeconds = seconds;
    return this.announce({ _: "updatePeerHistoryTTL", peer: chat.peer, ttl_period: seconds || undefined });
  }

  /** Makes a forum of a large group. What was written before is in "General". */
  openTopics(): Updates {
    const { chat, actor } = this;
    this.log("forums", { _: "channelAdminLogEventActionToggleForum", new_value: true });
    chat.info.isForum = true;
    chat.topics.set(generalTopic, newGeneralTopic(actor, now(), chat.readInbox));
    return this.changed();
  }

  /** Makes a large group of a basic one, with the same members and a history of its own. */
  migrate(): Updates {
    const { account, chat, actor } = this;
    const info = { ...chat.info, isMegagroup: true };
    const next = account.openChat("channel", account.nextNumber(), info, []);
    for (const member of chat.inside) next.members.set(member.id, member);
    chat.successor = next;
    next.predecessor = chat;
    const left = this.tell({ _: "messageActionChatMigrateTo", channel_id: next.id });
    const action = { _: "messageActionChannelMigrateFrom", title: info.title, chat_id: chat.id } as const;
    const begun = account.recordNew(next, account.addMessage(next, actor, "", { action }));
    return [left, { _: "updateChannel", channel_id: next.id }, begun];
  }

  // Who belongs to it

  add(...ids: number[]): Updates {
    const { chat, actor } = this;
    for (const id of ids) {
      const participant = tlParticipant(this.set(id, { role: "member" }), this.account.me);
      this.log("invite", { _: "channelAdminLogEventActionParticipantInvite", participant });
    }
    const told = chat.isBroadcast ? [] : [this.tell({ _: "messageActionChatAddUser", users: ids })];
    return ids.includes(chat.me) || actor === chat.me ? [...this.changed(), ...told] : told;
  }

  promote(id: number, rights: ServerMember["rights"] = everyRight, rank?: string): Updates {
    return this.change("promote", id, { role: "administrator", rights, rank });
  }

  demote(id: number): Updates {
    return this.change("demote", id, { role: "member", rights: undefined, rank: undefined });
  }

  restrict(id: number, restrictions: Restrictions | undefined): Updates {
    const { role } = this.chat.members.get(id) ?? {};
    return this.change(restrictions ? "ban" : "unban", id, {
      role: role === "removed" || !role ? "left" : "member",
      rights: undefined,
      restrictions,
    });
  }

  remove(id: number): Updates {
    const wasInside = isInside(this.chat.members.get(id));
    const updates = this.change("kick", id, { role: "removed", rights: undefined, restrictions: undefined });
    const { kind, me, isBroadcast } = this.chat;
    // Who was removed from a channel or a large group can't read there any more.
    if (!wasInside || isBroadcast || (id === me && kind === "channel")) return updates;
    return [this.tell({ _: "messageActionChatDeleteUser", user_id: id }), ...updates];
  }

  /** By a link of this person, or by themselves. */
  join(inviter_id?: number): Updates {
    const { actor, chat } = this;
    this.set(actor, { role: "member" });
    this.log("join", { _: "channelAdminLogEventActionParticipantJoin" });
    if (chat.isBroadcast) return this.changed();
    const action: Written<"MessageAction"> = inviter_id
      ? { _: "messageActionChatJoinedByLink", inviter_id }
      : { _: "messageActionChatAddUser", users: [actor] };
    return [...this.changed(), this.tell(action)];
  }

  leave(): Updates {
    this.set(this.actor, { role: "left" });
    this.log("leave", { _: "channelAdminLogEventActionParticipantLeave" });
    const told = this.chat.isBroadcast
      ? []
      : [this.tell({ _: "messageActionChatDeleteUser", user_id: this.actor })];
    return this.actor === this.chat.me ? this.changed() : told;
  }

  private change(kind: EventKind, id: number, change: Partial<ServerMember>): Updates {
    const { chat } = this;
    const before = chat.members.get(id) ?? { id, role: "left", by: id, since: now() };
    const after = this.set(id, change);
    const prev_participant = tlParticipant(before, 0);
    const new_participant = tlParticipant(after, 0);
    const _ = /mote$/.test(kind)
      ? "channelAdminLogEventActionParticipantToggleAdmin"
      : "channelAdminLogEventActionParticipantToggleBan";
    this.log(kind, { _, prev_participant, new_participant });
    return id === chat.me || this.actor === chat.me || chat.kind === "group" ? this.changed() : [];
  }

  private set(id: number, change: Partial<ServerMember>): ServerMember {
    const { chat } = this;
    const before = chat.members.get(id);
    const member: ServerMember = { role: "member", ...before, id, by: this.actor, since: now(), ...change };
    chat.members.set(id, member);
    if (chat.memberCount !== undefined)
      chat.memberCount += Number(isInside(member)) - Number(isInside(before));
    if (id === chat.me) chat.isListed = isInside(member);
    chat.version += 1;
    return member;
  }

  private changed(): Updates {
    const { chat } = this;
    if (chat.kind === "channel") return this.announce({ _: "updateChannel", channel_id: chat.id });
    const participants = [...chat.members.values()].filter(isInside).map(tlGroupParticipant);
    const all = { chat_id: chat.id, participants, version: chat.version };
    return this.announce({ _: "updateChatParticipants", participants: { _: "chatParticipants", ...all } });
  }

  private announce(update: Written<"Update">): Updates {
    this.account.neighbours?.tellAll(this.account, this.chat, update);
    return [update];
  }

  /** It stands among the messages. */
  private tell(action: Written<"MessageAction">): Written<"Update"> {
    const from = this.chat.isBroadcast ? -this.chat.id : this.actor;
    return this.account.recordNew(this.chat, this.account.addMessage(this.chat, from, "", { action }));
  }

  private log(kind: EventKind, action: Written<"ChannelAdminLogEventAction">): void {
    const { chat, actor } = this;
    chat.log.push({ id: this.account.nextNumber(), date: now(), actor, kind, action });
  }
}
