/*
 * Sets up the chats that differ from ordinary conversations: saved messages, service notices, a
 * secret chat, a bot that answers, comment groups for channels, and the folders. The chat builders
 * share one path: make or open a chat, write its history through a Script, then settle it, which
 * works out the read marks and hands the chat to the world. Settling comes after the writing,
 * because it reads the ids of the messages present. The tram bot also leaves behind a function for
 * answering later messages, and the comment builder changes the channel's own posts to point at
 * their threads.
 */
import type * as td from "../../protocol/generated/td.ts";
import { fileDocument, sailing, voice } from "../content/media.ts";
import { chatPhotoInfo, photoOf, profilePhotos, square } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import { toBase64 } from "../media/bytes.ts";
import { Chat, secretChatId, supergroupChatId } from "../state/Chat.ts";
import { MessageStore } from "../state/MessageStore.ts";
import { newSupergroup } from "../state/newSupergroup.ts";
import { blankChat, openPrivateChat } from "../state/openPrivateChat.ts";
import type { World } from "../state/World.ts";
import { formatted } from "../text/markup.ts";
import { plainText } from "../text/plainText.ts";
import { fromChat, interaction, replyTo } from "./message.ts";
import { idOf, type PersonKey, usernames } from "./people.ts";
import { Script } from "./Script.ts";

/**
 * Used both for the user record and for opening the chat, so the two belong together.
 */
const serviceUser = 777_000;

/**
 * Finishes a chat once its messages are written. The ids come newest first, so ids[unread] is the
 * newest message already read: with ids 30, 20, 10 and one unread, the inbox mark is 20 and 30
 * stays new. Too few messages, or none, give the mark 0. The outbox mark is the newest id, so
 * everything the user sent counts as read.
 */
function settle(world: World, chat: Chat, unread = 0): Chat {
  const ids = [...chat.messages.idsBelow(Number.MAX_SAFE_INTEGER)];
  // Spreading the old record keeps what was set before settling, such as the bot's keyboard
  // message id.
  chat.record = {
    ...chat.record,
    unread_count: unread,
    last_read_inbox_message_id: ids[unread] ?? 0,
    last_read_outbox_message_id: ids[0] ?? 0,
  };
  chat.keepLocal(Number.POSITIVE_INFINITY);
  return world.chats.add(chat);
}

export function addSavedMessages(world: World): void {
  const { me } = world.users;
  const chat = openPrivateChat(world, me);
  const script = new Script(world, chat, 30_000, 9_000);
  // Every note carries this topic, the user's own, because saved messages are sorted by where they
  // came from. The const assertion keeps the tag a literal type, without which it would widen to
  // string.
  const own = { topic_id: { "@type": "messageTopicSavedMessages" as const, saved_messages_topic_id: me } };
  script.say("me", "Passport renewal: bring **two** photos and the old one", own);
  script.say("me", "https://example.org/bread", own);
  script.say(
    "me",
    {
      "@type": "messageDocument",
      document: fileDocument(world.files, "Train tickets.pdf"),
      caption: plainText("Porto, in May"),
    },
    own,
  );
  // Task ids count from 1, so "Soil" is 1 and "Apologise to the basil" is 3.
  script.say(
    "me",
    {
      "@type": "messageChecklist",
      list: make<td.checklist>({
        "@type": "checklist",
        title: plainText("Balcony"),
        tasks: ["Soil", "A bigger pot for the lemon tree", "Apologise to the basil"].map((text, index) =>
          make<td.checklistTask>({ "@type": "checklistTask", id: index + 1, text: plainText(text) }),
        ),
        can_add_tasks: true,
        can_mark_tasks_as_done: true,
      }),
    },
    own,
  );
  script.say("me", "Wifi at Mum's: ``lingonberry-cloud-7``", own);
  settle(world, chat);
}

export function addService(world: World): void {
  const photos = profilePhotos(world.files, 42, []);
  // The account is stored first and the chat is then opened by its id alone.
  world.users.add(
    make<td.user>({
      "@type": "user",
      id: serviceUser,
      first_name: "Telegram",
      phone_number: "42777",
      status: { "@type": "userStatusOffline", was_online: 0 },
      profile_photo: photos.photo,
      is_support: true,
      have_access: true,
      verification_status: make<td.verificationStatus>({ "@type": "verificationStatus", is_verified: true }),
      type: { "@type": "userTypeRegular" },
    }),
  );
  const chat = openPrivateChat(world, serviceUser);
  const script = new Script(world, chat, 18_000, 60);
  script.say(
    serviceUser,
    "**New login.** Dear Mara, we detected a login into your account from a new device.\n\nDevice: Firefox, Windows 11\nLocation: Porto, Portugal (IP = 198.51.100.7)\n\nIf this wasn't you, you can end that session in Settings > Devices.",
  );
  script.wait(2_000);
  script.say(
    serviceUser,
    "**Login code:** ||48217||. Do **not** give this code to anyone, even if they say they are from Telegram!\n\nIf you didn't request this code, you can ignore this message.",
  );
  // One unread: the login code is new, while the notice about the new login has been read.
  settle(world, chat, 1);
}

/**
 * The tag is a union of reasons, which the compiler doesn't match against the separate reason
 * types, hence the cast. Duration is in seconds and stays 0 for a call that nobody answered.
 */
const call = (reason: td.CallDiscardReason["@type"], duration = 0, is_video = false): td.messageCall => ({
  "@type": "messageCall",
  unique_id: "0",
  is_video,
  discard_reason: { "@type": reason } as td.CallDiscardReason,
  duration,
});

/**
 * Two records make up a secret chat: the secret chat itself, under its own small id, and the Chat
 * that shows it, whose id is derived from that. The type object ties them together with the user,
 * so all three ids must agree.
 */
export function addSecretChat(world: World): void {
  const id = 31;
  const user_id = idOf("elif");
  // The key hash comes from a formula over 36 positions and not from a random source, so it is the
  // same in each run. The mask keeps every value within a byte: position 5 gives 296, which
  // becomes 40.
  world.chats.secretChats.set(id, {
    "@type": "secretChat",
    id,
    user_id,
    state: { "@type": "secretChatStateReady" },
    is_outbound: true,
    key_hash: toBase64(Uint8Array.from({ length: 36 }, (_, i) => (i * 57 + 11) & 255)),
    layer: 144,
  });
  // The ordinary chat with the same person is opened just to borrow its photo. It is a different
  // chat from the secret one built below.
  const { photo } = openPrivateChat(world, user_id).record;
  const type: td.ChatType = { "@type": "chatTypeSecret", secret_chat_id: id, user_id };
  // Built by hand with a message store of its own, so the secret messages don't mix with the
  // ordinary chat. Messages here delete themselves after 86400 seconds, one day.
  const chat = new Chat(
    blankChat({
      id: secretChatId(id),
      type,
      title: world.users.name(user_id),
      photo,
      message_auto_delete_time: 86_400,
    }),
    new MessageStore(),
  );
  const script = new Script(world, chat, 1_900, 50);
  script.say("elif", "The surprise party is on Friday at eight. Not a word to Ben! 🤫");
  script.say("me", "My lips are sealed");
  script.say("elif", call("callDiscardReasonMissed"));
  // A video call of 754 seconds, 12 minutes and 34 seconds, after the missed one above.
  script.say("me", call("callDiscardReasonHungUp", 754, true));
  // Fields laid over a message to make it disappear. Self-destruction and the ban on saving are
  // set together, so one can't be given without the other.
  const vanishing = (self_destruct_type: td.MessageSelfDestructType) => ({
    self_destruct_type,
    can_be_saved: false,
  });
  const cake = photoOf(world.files, "cake", 2);
  // Two layers work together: is_secret belongs to the content, while the self-destruct type
  // belongs to the message around it. This photo goes as soon as it has been viewed.
  script.say(
    "elif",
    make<td.messagePhoto>({
      "@type": "messagePhoto",
      photo: cake,
      caption: plainText("The cake. Look at it once"),
      is_secret: true,
    }),
    vanishing({ "@type": "messageSelfDestructTypeImmediately" }),
  );
  // The timer kind, unlike the photo: it allows ten seconds.
  script.say(
    "elif",
    make<td.messageVideo>({
      "@type": "messageVideo",
      video: sailing(world.files),
      caption: plainText("How we get there"),
      is_secret: true,
    }),
    vanishing({ "@type": "messageSelfDestructTypeTimer", self_destruct_time: 10 }),
  );
  script.say(
    "elif",
    make<td.messageVoiceNote>({
      "@type": "messageVoiceNote",
      voice_note: voice(world.files, 9, 3),
      caption: plainText(""),
    }),
    vanishing({ "@type": "messageSelfDestructTypeImmediately" }),
  );
  script.say("elif", "He's already asking what we do on Friday");
  script.say("me", "Tell him: taxes");
  settle(world, chat);
}

const button = (text: string, type: td.InlineKeyboardButtonType): td.inlineKeyboardButton => ({
  "@type": "inlineKeyboardButton",
  text,
  icon_custom_emoji_id: "0",
  style: { "@type": "buttonStyleDefault" },
  type,
});
/**
 * Callback data is bytes sent as base64, so the text is encoded to UTF-8 first. The data goes back
 * to the bot when the button is pressed; the label does not.
 */
const answers = (text: string, data: string) =>
  button(text, {
    "@type": "inlineKeyboardButtonTypeCallback",
    data: toBase64(new TextEncoder().encode(data)),
  });

/** Every kind of button that a bot can attach to its words. */
const allButtons: td.inlineKeyboardButton[][] = [
  [answers("Answer", "an answer"), answers("Alert", "?A tram bot must know its limits.")],
  [answers("Slowly", "slowly"), answers("Never", "never"), answers("Refused", "")],
  [
    button("Link", { "@type": "inlineKeyboardButtonTypeUrl", url: "https://example.org/plain" }),
    button("Bad link", { "@type": "inlineKeyboardButtonTypeUrl", url: "javascript:alert(1)" }),
    button("Log in", {
      "@type": "inlineKeyboardButtonTypeLoginUrl",
      url: "https://example.org/login",
      id: 1,
      forward_text: "",
    }),
  ],
  [
    button("Copy the code", { "@type": "inlineKeyboardButtonTypeCopyText", text: "TRAM-5" }),
    button("Ask Ana", { "@type": "inlineKeyboardButtonTypeUser", user_id: idOf("ana") }),
  ],
  [
    button("Send a stop to a friend", {
      "@type": "inlineKeyboardButtonTypeSwitchInline",
      query: "market",
      target_chat: { "@type": "targetChatCurrent" },
    }),
    button("With password", {
      "@type": "inlineKeyboardButtonTypeCallbackWithPassword",
      data: toBase64(new TextEncoder().encode("secret")),
    }),
  ],
  [
    button("Play", { "@type": "inlineKeyboardButtonTypeCallbackGame" }),
    button("Pay", { "@type": "inlineKeyboardButtonTypeBuy" }),
  ],
  [button("Open timetable", { "@type": "inlineKeyboardButtonTypeWebApp", url: "https://example.org/app" })],
];

/**
 * Without a type, pressing the key sends its label as an ordinary message. That is why the labels
 * of the stops have to contain a word that botReply recognises.
 */
const key = (
  text: string,
  type: td.KeyboardButtonType = { "@type": "keyboardButtonTypeText" },
): td.keyboardButton => ({
  "@type": "keyboardButton",
  text,
  icon_custom_emoji_id: "0",
  style: { "@type": "buttonStyleDefault" },
  type,
});

/**
 * Shared by several messages, each of which spreads it into a new object to add its own flag.
 * Changing it in place would alter them all. The first four labels match the pattern in botReply:
 * "Old Mill" is found by "mill".
 */
const stops = make<td.replyMarkupShowKeyboard>({
  "@type": "replyMarkupShowKeyboard",
  rows: [
    [key("Market Square"), key("Old Mill")],
    [key("University"), key("Harbour Gate")],
    [key("The stop near me", { "@type": "keyboardButtonTypeRequestLocation" })],
  ],
  resize_keyboard: true,
  is_personal: true,
  input_field_placeholder: "A stop",
});

/**
 * Far above the ids that idOf hands out, the last of which is 5020308842, so bot and people don't
 * collide.
 */
const tramBot = 5_900_000_001;

/** What the bot says to the user's words; it knows little, but knows it well. */
function botReply(text: string): Pick<td.message, "content" | "reply_markup"> {
  // Keeps only the matching word, spelled as the user typed it: "Market Square" gives "Market",
  // and "to the old MILL" gives "MILL". No match gives undefined. The commands below are tested
  // first, so "/start market" still gets the opening question.
  const stop = /market|mill|university|harbour/i.exec(text)?.[0];
  if (/^\/start/.test(text))
    return { ...said("Which stop is it today?"), reply_markup: { ...stops, one_time: true } };
  if (/^\/help/.test(text))
    return said("Send me the name of a stop, or use the keyboard. /settings changes how often I write.");
  if (/^\/settings/.test(text)) {
    return said("How often may I write to you?", [
      [answers("Delays only", "delays"), answers("Everything", "everything")],
      [answers("Why do you ask?", "?A tram bot must know its limits.")],
    ]);
  }
  if (/^\/buttons/.test(text)) return said("These are all my buttons:", allButtons);
  // The fallback for everything unknown, including the empty text that stands for a message
  // without words. Past this line stop is known to be a string.
  if (!stop) return said("I only know stops. Try **Market Square** or **University**.");
  // The line numbers are set as code and padded to two characters, so "5 " and "11" take the same
  // width and the destinations line up.
  return said(
    `Next from **${stop}**:\n\n\`\`5 \`\` Harbour Gate, 3 min\n\`\`11\`\` Botanical Garden, 7 min\n\`\`2 \`\` Depot, 12 min`,
    [
      [
        answers("Refresh", "refreshed"),
        button("On the map", { "@type": "inlineKeyboardButtonTypeUrl", url: "https://example.org/plain" }),
      ],
      [
        button("Open timetable", {
          "@type": "inlineKeyboardButtonTypeWebApp",
          url: "https://example.org/app",
        }),
      ],
    ],
  );
}

/**
 * Declared below botReply, which is fine because botReply runs only after the module has loaded.
 * Without rows the markup is undefined and the message has no buttons. The text goes through the
 * markup parser, so stars and backticks in replies take effect.
 */
const said = (
  text: string,
  rows?: td.inlineKeyboardButton[][],
): Pick<td.message, "content" | "reply_markup"> => ({
  content: { "@type": "messageText", text: formatted(text) },
  reply_markup: rows && { "@type": "replyMarkupInlineKeyboard", rows },
});

export function addTramBot(world: World): void {
  const photos = profilePhotos(world.files, 77, [square("tram")]);
  world.users.add(
    make<td.user>({
      "@type": "user",
      id: tramBot,
      first_name: "Tram Bot",
      usernames: usernames("citytram_bot"),
      status: { "@type": "userStatusRecently", by_my_privacy_settings: false },
      profile_photo: photos.photo,
      have_access: true,
      type: make<td.userTypeBot>({
        "@type": "userTypeBot",
        can_join_groups: true,
        active_user_count: 12_480,
      }),
    }),
    {
      bio: "I know when the next tram comes. Nothing else, but that I know well.",
      commands: [
        ["start", "begin again"],
        ["next", "the next trams from your stop"],
        ["settings", "how often I may write"],
        ["help", "what I can do"],
        ["buttons", "every button I have"],
      ],
    },
  );
  const chat = openPrivateChat(world, tramBot);
  const script = new Script(world, chat, 2_700, 8);
  script.say("me", "/start");
  // The message is kept because its id is needed just below: the chat record names the message
  // whose keyboard is shown. Both must refer to the same message.
  const keyboard = script.say(tramBot, "Hello Mara! Which stop do you want to hear about?", {
    reply_markup: { ...stops, is_persistent: true },
  });
  chat.record = { ...chat.record, reply_markup_message_id: keyboard.id };
  script.say("me", "Market Square");
  // The written history uses the same function as the live bot, so this old answer can't drift
  // from what the bot says to the same words today.
  const { content, reply_markup } = botReply("Market Square");
  script.say(tramBot, content, { reply_markup });
  settle(world, chat);
  // Answers later messages. Anything but text is passed on as an empty string, so a photo gets the
  // reply about knowing only stops.
  chat.answer = ({ content: asked }) => botReply(asked["@type"] === "messageText" ? asked.text.text : "");
}

/**
 * A speaker is a key from the people table or "me", so a name that isn't in the table fails to
 * compile.
 */
type Comments = readonly (readonly [PersonKey | "me", string])[];

/**
 * Order matters: in a thread the third entry is written as a reply to the second. Here quentin
 * answers chidi's question about rye, and in the list below rosa answers lars. The list must not
 * be empty, as its length is used as a divisor.
 */
const comments: Comments = [
  ["grace", "Made it last night. Eleven hours is exactly how long I sleep on weekends"],
  ["chidi", "Does it work with rye?"],
  ["quentin", "With half rye, yes. Then a little more water"],
  ["me", "Mine looks like a hat, but it tastes wonderful"],
  ["kwame", "All bread is a hat if you believe in it"],
  ["fiona", "Who else is reading this while waiting for the oven?"],
];

export const townTalk: Comments = [
  ["karin", "I walked over it this morning. It really is silent!"],
  ["lars", "And who pays for the green paint?"],
  ["rosa", "We do, Lars. It's a lovely green"],
  ["ben", "My bike disagrees, but I'm happy"],
  ["elif", "Could somebody tell the swans?"],
];

/** Gives a channel a group for comments, and its newest posts a thread each there. */
export function addComments(world: World, channelId: number, said = comments): void {
  // Without such a channel nothing is created at all.
  const channel = world.chats.find(supergroupChatId(channelId));
  if (!channel) return;
  // Derived from the channel, so each channel gets its own group without a table of pairs.
  const groupId = channelId + 5_000_000;
  const group = new Chat(
    blankChat({
      id: supergroupChatId(groupId),
      type: { "@type": "chatTypeSupergroup", supergroup_id: groupId, is_channel: false },
      title: `${channel.record.title} Chat`,
      photo: chatPhotoInfo(world.files, square("coffee")),
    }),
    new MessageStore(),
    null,
  );
  // The user isn't a member of the group but can read it from the channel. The member count
  // appears here and again in group.members, and the two should stay equal.
  world.chats.supergroups.set(
    groupId,
    newSupergroup({
      id: groupId,
      status: { "@type": "chatMemberStatusLeft" },
      member_count: 2_204,
      has_linked_chat: true,
    }),
  );
  // The link is kept in both directions: a flag on each supergroup, and on each chat the id of the
  // other.
  world.chats.changeSupergroup(channelId, { has_linked_chat: true });
  channel.linkedChatId = group.id;
  group.linkedChatId = channel.id;
  group.members = { count: 2_204, list: [] };
  // Takes the six newest posts, or all if there are fewer, and turns them around so that the
  // oldest is copied first and the group fills in order of time.
  const posts = [...channel.messages.idsBelow(Number.MAX_SAFE_INTEGER)].slice(0, 6).reverse();
  posts.forEach((id, index) => {
    const post = channel.messages.get(id) as td.message;
    // A new script for each post, starting at the post's age in minutes: a post from 7200 seconds
    // ago gives 120. The comments thus begin around the time of the post and not at the end of the
    // previous thread.
    const script = new Script(world, group, (world.now() - post.date) / 60, 400);
    // Said by "me" only to get it written; the fields then replace the sender with the channel and
    // mark it as incoming. The forward info names the post it was copied from, which ties the copy
    // to its source.
    const copy = script.say("me", post.content, {
      sender_id: fromChat(channel.id),
      is_outgoing: false,
      interaction_info: post.interaction_info,
      forward_info: {
        "@type": "messageForwardInfo",
        origin: {
          "@type": "messageOriginChannel",
          chat_id: channel.id,
          message_id: id,
          author_signature: "",
        },
        date: post.date,
        source: make<td.forwardSource>({
          "@type": "forwardSource",
          chat_id: channel.id,
          message_id: id,
          date: post.date,
        }),
        public_service_announcement_type: "",
      },
    });
    // A thread is named after the copy in the group, not after the post in the channel, whose id
    // belongs to another chat.
    const topic_id = { "@type": "messageTopicThread" as const, message_thread_id: copy.id };
    // One of them was much talked about.
    const count = index === 2 ? 70 : 2 + ((index * 2) % said.length);
    // Starts the list over when it runs out, so the long thread of 70 repeats the same few
    // comments. With six comments the other posts get 2, 4, 2, 4 and 6 of them. The inner index is
    // the place in the thread and hides the post's index.
    const thread = Array.from({ length: count }, (_, index) => said[index % said.length]!);
    // Comments are written one after another, so for the third idAt(-1) is the second comment. All
    // the others reply to the copied post.
    const written = thread.map(([who, text], index) =>
      script.say(who, text, {
        topic_id,
        reply_to: replyTo(group.id, index === 2 ? script.idAt(-1) : copy.id),
      }),
    );
    // Leads from a post in the channel to the copy that heads its thread in the group.
    channel.threads.set(id, copy.id);
    const last = written.at(-1) as td.message;
    // Replaces the post under its own id, keeping its other counts and adding those of the thread.
    // The copy isn't counted as a reply. Both read marks stand at the last comment, so nothing in
    // the thread is unread; the recent repliers are the last three senders, who may repeat.
    channel.messages.put({
      ...post,
      interaction_info: interaction({
        ...post.interaction_info,
        reply_info: {
          "@type": "messageReplyInfo",
          reply_count: written.length,
          recent_replier_ids: written.slice(-3).map(({ sender_id }) => sender_id),
          last_read_inbox_message_id: last.id,
          last_read_outbox_message_id: last.id,
          last_message_id: last.id,
        },
      }),
    });
  });
  // The group joins the world only here, after all its threads are written, and with nothing
  // unread.
  settle(world, group);
}

/**
 * The given fields come last and so override the defaults, including the colour.
 */
const folder = (text: string, icon: string, fields: Partial<td.chatFolder>): td.chatFolder =>
  make<td.chatFolder>({
    "@type": "chatFolder",
    name: { "@type": "chatFolderName", text: plainText(text), animate_custom_emoji: true },
    icon: { "@type": "chatFolderIcon", name: icon },
    color_id: -1,
    ...fields,
  });

export function addFolders(world: World): void {
  const { chats } = world;
  // A private chat has the same id as its user, so idOf serves as a chat id here. The negative id
  // is a group.
  chats.setFolder(
    2,
    folder("Family", "Home", {
      included_chat_ids: [idOf("karin"), idOf("david"), -1_001],
      pinned_chat_ids: [],
    }),
  );
  chats.setFolder(3, folder("Groups", "Group", { include_groups: true, exclude_archived: true }));
  // Takes in all five kinds of chat and then narrows them down: only chats that are unread, not
  // muted and not archived remain.
  chats.setFolder(
    4,
    folder("Unread", "Unread", {
      include_contacts: true,
      include_non_contacts: true,
      include_groups: true,
      include_channels: true,
      include_bots: true,
      exclude_read: true,
      exclude_muted: true,
      exclude_archived: true,
    }),
  );
  // Unlike the groups folder it doesn't exclude the archive, so archived channels appear here too.
  chats.setFolder(5, folder("News 📰", "Channel", { include_channels: true }));
}
