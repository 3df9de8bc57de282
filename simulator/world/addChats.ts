/*
 * Builds private chats, groups and channels from plans and enters them in the world. A record is
 * made first, then a chat over a generated history, then the changes to that history, such as last
 * words or topics. The step that sets unread counts, read marks and drafts follows, because it
 * reads the newest ids, and it also adds the chat to the world. A chat may carry a function that
 * takes further messages from the same history, so that the talk goes on where the past ended.
 */
import type * as td from "../../protocol/generated/td.ts";
import { chatPhotoInfo, square } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import { Chat, messageIdOf, supergroupChatId } from "../state/Chat.ts";
import { Crowd } from "../state/Crowd.ts";
import { MessageStore } from "../state/MessageStore.ts";
import {
  bannedStatus,
  helperStatus,
  leftStatus,
  memberOf,
  ordinaryMember,
  ownerStatus,
} from "../state/members.ts";
import { newSupergroup } from "../state/newSupergroup.ts";
import {
  allPermissions,
  blankChat,
  defaultNotifications,
  openPrivateChat,
} from "../state/openPrivateChat.ts";
import { newTopic } from "../state/topics.ts";
import type { World } from "../state/World.ts";
import { TalkHistory } from "../talk/TalkHistory.ts";
import { formatted } from "../text/markup.ts";
import { plainText } from "../text/plainText.ts";
import type { GroupPlan, PrivatePlan } from "./chatPlans.ts";
import { fromUser } from "./message.ts";
import { idOf, usernames } from "./people.ts";
import { Script } from "./Script.ts";
import { talkOf } from "./talks.ts";

type Plan = Omit<PrivatePlan, "with"> | GroupPlan;

/**
 * The check for "kind" tells groups from private plans, which lets the compiler accept the fields
 * of a group behind it.
 */
const isChannel = (plan: Plan): plan is GroupPlan => "kind" in plan && plan.kind === "channel";

export const muted: td.chatNotificationSettings = {
  ...defaultNotifications,
  use_default_mute_for: false,
  mute_for: 366 * 86_400,
};

/** A chat with a past of talk, which can also go on. */
function chatWithTalk(
  world: World,
  record: td.chat,
  plan: Plan,
  speakers: readonly number[],
  count: number,
): Chat {
  // The past ends as many minutes ago as the plan says. A channel's views are 60 percent of its
  // members, so 60 if no number is given, and topics are numbered from 1.
  const past = new TalkHistory(world, {
    chatId: record.id,
    talk: talkOf(plan.talk),
    speakers,
    count,
    end: world.now() - plan.ago * 60,
    perDay: plan.perDay ?? 24,
    idStep: "kind" in plan ? 1 : 3,
    unread: plan.unread,
    views: isChannel(plan) ? (plan.memberCount ?? 100) * 0.6 : undefined,
    topics: "topics" in plan ? plan.topics?.map((_, index) => index + 1) : undefined,
  });
  const chat = new Chat(record, new MessageStore(past));
  // Archived chats and channels without news get no function to go on with and stay as they are.
  if (plan.isArchived || (isChannel(plan) && !plan.isNews)) return chat;
  // Shared by the functions below as their place in the history. It starts behind the prepared
  // past, so nothing is told twice.
  let said = count;
  if (isChannel(plan)) {
    chat.publishes = () => {
      const posts = [past.at(said++)];
      const album = posts[0]?.media_album_id;
      // An album is published as a whole: the next message is looked at first, and the place moves
      // on only if it belongs to the same album. "0" means no album, so such a post goes alone.
      while (album !== "0" && past.at(said).media_album_id === album) posts.push(past.at(said++));
      return posts;
    };
    return chat;
  }
  chat.goesOn = () => {
    let next = past.at(said++);
    // Skips what the history has the account's owner say, since only others may speak up by
    // themselves.
    while (next.is_outgoing) next = past.at(said++);
    return next;
  };
  return chat;
}

/** Unread messages after a mention. */
const earlierMentions = 30;

function mentionOwner(world: World, chat: Chat, id: number): void {
  const message = chat.messages.get(id);
  const name = world.me.usernames?.editable_username;
  if (!message) return;
  // The message is rewritten under its old id and date. Its reply is taken out and its album
  // reset, as neither would fit the new words.
  const { reply_to: _, ...rest } = message;
  const text = formatted(`@${name} could you open the cellar for the plumber on Friday?`);
  chat.messages.put({
    ...rest,
    contains_unread_mention: true,
    media_album_id: "0",
    content: { "@type": "messageText", text },
  });
}

/** Sets unread counts, places and drafts as the plan says. */
function arrange(world: World, chat: Chat, plan: Plan): Chat {
  const { unread = 0, mentions = 0 } = plan;
  // One more than the unread ones, because the message after them is the last that was read: with
  // 2 unread and the ids 9, 8, 7 it is 7. In a chat with no such message the mark becomes 0.
  const newest = [...firstOf(chat.messages.idsBelow(Number.MAX_SAFE_INTEGER), unread + 1)];
  chat.home = plan.isArchived ? "archive" : "main";
  if (plan.pin) chat.pinned.set("main", plan.pin);
  // Passes over the 30 newest and puts the older mention first. The plan therefore needs at least
  // 30 + mentions unread messages; 2 mentions with 40 unread take places 30 and 31.
  chat.unreadMentions = newest.slice(earlierMentions, earlierMentions + mentions).reverse();
  for (const id of chat.unreadMentions) mentionOwner(world, chat, id);
  chat.record = {
    ...chat.record,
    unread_count: unread,
    last_read_inbox_message_id: newest[unread] ?? 0,
    last_read_outbox_message_id: newest[0] ?? 0,
    unread_mention_count: mentions,
    notification_settings: plan.isMuted ? muted : defaultNotifications,
    draft_message: plan.draft
      ? {
          "@type": "draftMessage",
          date: world.now() - plan.ago * 60 + 30,
          content: { "@type": "draftMessageContentText", text: plainText(plan.draft) },
          effect_id: "0",
        }
      : undefined,
  };
  // Topics take over the read marks of the whole chat, so this has to follow the new record.
  // Setting a key that exists doesn't make the walk over the map visit it again.
  for (const [id, topic] of chat.topics) {
    const { last_read_inbox_message_id, last_read_outbox_message_id } = chat.record;
    const state = "topics" in plan ? plan.topicStates?.[topic.info.name] : undefined;
    chat.topics.set(id, {
      ...topic,
      last_read_inbox_message_id,
      last_read_outbox_message_id,
      is_pinned: state === "pinned",
      notification_settings: state === "muted" ? muted : defaultNotifications,
      info: { ...topic.info, is_closed: state === "closed" },
    });
  }
  const local = "local" in plan ? plan.local : undefined;
  chat.keepLocal(local ?? 1);
  return world.chats.add(chat);
}

/**
 * Lazy, so a long history isn't walked to its end for a few ids; a count of zero yields nothing.
 */
function* firstOf<T>(items: Iterable<T>, count: number): Generator<T> {
  let left = count;
  for (const item of items) {
    if (left-- <= 0) return;
    yield item;
  }
}

export function addPrivateChat(world: World, plan: PrivatePlan): Chat {
  return addPrivateChatWith(world, idOf(plan.with), plan);
}

export function addPrivateChatWith(world: World, peer: number, plan: Omit<PrivatePlan, "with">): Chat {
  // Only the record is taken from here; the chat itself is built anew over a generated history.
  const { record } = openPrivateChat(world, peer);
  const chat = chatWithTalk(world, record, plan, [peer, world.users.me], plan.count);
  chat.refusesMessages = plan.refuses ?? "";
  // Begins a minute after the generated past ends, so the last words follow it: with a plan of 10
  // minutes ago the first is dated 500 seconds ago, the past ending at 600.
  const script = new Script(world, chat, plan.ago - 1, 40);
  for (const text of plan.last ?? []) script.say(peer, text);
  // If the plan has last words, exactly these are unread, whatever number it gives. They have to
  // be in the store by now, as the read marks come from the newest ids.
  return arrange(world, chat, { ...plan, unread: plan.last?.length ?? plan.unread });
}

export function addGroup(world: World, plan: GroupPlan, longest: number): Chat {
  const { me } = world.users;
  const isBasic = plan.kind === "basic";
  const people = plan.members.map(idOf);
  // Basic groups are known by their negated id, while supergroups and channels have a scheme of
  // their own.
  const chatId = isBasic ? -plan.id : supergroupChatId(plan.id);
  const memberCount = plan.memberCount ?? people.length + 1;
  const special = { administrator: helperStatus, banned: bannedStatus };
  const usual = plan.status ? special[plan.status] : plan.isForeign ? leftStatus : ordinaryMember;
  // Owning comes first, and basic groups count as owned; then a status in the plan, then being a
  // stranger, and otherwise an ordinary member.
  const myStatus = plan.isOwner || isBasic ? ownerStatus : usual;
  const date = world.now() - 900 * 86_400;
  if (isBasic) {
    world.chats.basicGroups.set(plan.id, {
      "@type": "basicGroup",
      id: plan.id,
      member_count: memberCount,
      status: myStatus,
      is_active: true,
      upgraded_to_supergroup_id: 0,
    });
  } else {
    world.chats.supergroups.set(
      plan.id,
      newSupergroup({
        id: plan.id,
        usernames: usernames(plan.username),
        date,
        status: myStatus,
        member_count: memberCount,
        is_channel: plan.kind === "channel",
        is_forum: plan.topics !== undefined,
        is_slow_mode_enabled: plan.slowMode !== undefined,
        paid_message_star_count: plan.price ?? 0,
        verification_status: plan.isVerified
          ? make<td.verificationStatus>({ "@type": "verificationStatus", is_verified: true })
          : undefined,
      }),
    );
  }
  const picture = plan.picture && square(plan.picture, plan.id);
  const record = blankChat({
    id: chatId,
    type: isBasic
      ? { "@type": "chatTypeBasicGroup", basic_group_id: plan.id }
      : { "@type": "chatTypeSupergroup", supergroup_id: plan.id, is_channel: plan.kind === "channel" },
    title: plan.title,
    permissions: plan.isForPhotos
      ? make<td.chatPermissions>({ "@type": "chatPermissions", can_send_photos: true })
      : { ...allPermissions, can_invite_users: true, can_create_topics: plan.topics !== undefined },
    photo: picture ? chatPhotoInfo(world.files, picture) : undefined,
    can_be_deleted_for_all_users: plan.isOwner ?? false,
    // What everybody can read has only one history.
    can_be_deleted_only_for_self: plan.kind !== "channel" && plan.username === undefined,
    can_be_reported: !isBasic && !plan.isOwner,
    has_protected_content: plan.isProtected ?? false,
  });
  // The caller's limit cuts long histories short. Topics whose opening message then falls outside
  // are left out by addTopic.
  const count = Math.min(plan.count, longest);
  // A channel has one voice: the owner's own id if the channel is theirs, otherwise 0 for no user.
  const speakers = isChannel(plan) ? [plan.isOwner ? me : 0] : [...people, me];
  const chat = chatWithTalk(world, record, plan, speakers, count);
  chat.description = plan.description ?? "";
  chat.picture = picture;
  chat.slowMode = plan.slowMode ?? 0;
  const [first, ...rest] = people;
  // The first person is the owner unless the account itself is. The account is missing from the
  // list where it is a stranger without a status, and the others join a day apart.
  chat.members = {
    count: memberCount,
    list: [
      ...(plan.isForeign && !plan.status ? [] : [memberOf(me, myStatus, date)]),
      ...(first ? [memberOf(first, plan.isOwner || isBasic ? ordinaryMember : ownerStatus, date)] : []),
      ...rest.map((id, index) => memberOf(id, ordinaryMember, date + index * 86_400)),
    ],
  };
  // Stands for the members that nobody names. Of 500 with 4 named people, 495 remain if the
  // account is a member and 496 if it is foreign.
  if (memberCount > people.length + 1)
    chat.crowd = new Crowd(world, plan.title, memberCount - people.length - Number(!plan.isForeign));
  // Has to come before arrange, which pins, mutes or closes the topics that exist by then. The
  // people take turns as creators; without any, the remainder is NaN, the lookup gives undefined
  // and the account stands in.
  plan.topics?.forEach((name, index) => {
    addTopic(world, chat, name, index, people[index % people.length] ?? me);
  });
  arrange(world, chat, plan);
  // Undoes what arrange has just set: a foreign chat stands in no list and has nothing unread.
  if (plan.isForeign) {
    chat.home = null;
    chat.record = { ...chat.record, unread_count: 0 };
  }
  return chat;
}

const topicColours = [0x6fb9f0, 0xffd67e, 0xcb86db, 0x8eee98, 0xff93b2, 0xfb6f5f];

/** A topic bears the number of the message that opened it. */
function addTopic(world: World, chat: Chat, name: string, index: number, creator: number): void {
  // The first topic gets number 1 and is the general one. The colours repeat after the sixth.
  const forum_topic_id = index + 1;
  const icon: td.forumTopicIcon = {
    "@type": "forumTopicIcon",
    color: topicColours[index % topicColours.length] as number,
    custom_emoji_id: "0",
  };
  const opening = chat.messages.get(messageIdOf(forum_topic_id));
  if (!opening) return;
  // The opening message becomes a service message in its old place, so its reply is dropped and
  // its date serves as the date of the topic.
  const { reply_to: _, ...plain } = opening;
  chat.messages.put({
    ...plain,
    topic_id: { "@type": "messageTopicForum", forum_topic_id },
    content: { "@type": "messageForumTopicCreated", name, is_name_implicit: false, icon },
  });
  chat.topics.set(
    forum_topic_id,
    newTopic({
      "@type": "forumTopicInfo",
      chat_id: chat.id,
      forum_topic_id,
      name,
      icon,
      creation_date: opening.date,
      creator_id: fromUser(creator),
      is_general: index === 0,
      is_outgoing: creator === world.users.me,
      is_closed: false,
      is_hidden: false,
      is_name_implicit: false,
    }),
  );
}
