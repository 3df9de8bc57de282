/*
 * Writes a group's history that runs through the kinds of message a chat can hold, from service
 * notes and markup to media, polls, payments and a pinned post. Everything goes through one
 * Script, so the order of the calls is the order of the conversation, and replies find their
 * targets by counting back from the latest message. Content comes from shared builders where they
 * exist and is spelled out as protocol objects otherwise. The people must already be in the world,
 * since mentions read their names from it. At the end the pinned message is recorded in the chat
 * itself as well.
 */
import type * as td from "../../protocol/generated/td.ts";
import { contentOf } from "../content/contentOf.ts";
import { crossing, fileDocument, phoneFilm, sailing, track, voice, waves } from "../content/media.ts";
import { chatPhoto, miniature, photoOf, photoPath, square } from "../content/pictures.ts";
import { pollContent } from "../content/polls.ts";
import { make } from "../core/make.ts";
import type { Chat } from "../state/Chat.ts";
import type { World } from "../state/World.ts";
import { formatted } from "../text/markup.ts";
import { plainText } from "../text/plainText.ts";
import { fromUser, interaction, reactions, replyTo } from "./message.ts";
import { idOf } from "./people.ts";
import { richPost } from "./richPost.ts";
import { Script } from "./Script.ts";

/**
 * One empty text shared by all the messages without a caption, so it must never be changed in
 * place.
 */
const nothing = plainText("");

/** A group whose friends send each other one of everything. */
export function fillScrapbook(world: World, chat: Chat): void {
  const { files, stickers } = world;
  const script = new Script(world, chat, 4_200, 160);
  // Bound, because a method taken off its object would lose the script it writes to.
  const say = script.say.bind(script);
  // Shortens contentOf and reorders its arguments: here the caption comes after the kind and
  // subject. All but the kind may be left out, as in media("round").
  const media = (kind: string, what = "", text = "", seed = 3) => contentOf(world, text, [kind, what], seed);
  // Writes a mention in the markup that say understands, such as [Ben](user:5020007920). It works
  // for people without a username, because the link holds the id.
  const named = (key: Parameters<typeof idOf>[0]) =>
    `[${world.users.get(idOf(key)).first_name}](user:${idOf(key)})`;
  // Only the first custom emoji set is used here. A world without one gives an empty list and not
  // an error.
  const customEmoji = stickers.ofType("stickerTypeCustomEmoji")[0]?.stickers ?? [];
  const emoji = (index: number) => `[${customEmoji[index]?.emoji}](emoji:${customEmoji[index]?.id})`;

  // The service messages open the history, so the group is created, filled and given its photo
  // around the first words.
  say("priya", { "@type": "messageSupergroupChatCreate", title: "Scrapbook" });
  say("priya", { "@type": "messageChatAddMembers", member_user_ids: [idOf("ana"), idOf("ben")] });
  say("farid", { "@type": "messageChatJoinByLink" });
  say("priya", "Welcome! Rules: there are **no** rules. Post whatever made you smile.");
  // The photo is dated 90000 seconds, or 25 hours, before now.
  say("priya", {
    "@type": "messageChatChangePhoto",
    photo: chatPhoto(files, square("books", 1), world.now() - 90_000),
  });

  say(
    "ana",
    `Everything at once: **bold**, __italic__, **__both__**, ++underlined++, ~~gone~~, \`\`code\`\`, ||the butler did it||, [a link with a name](https://example.org/bread), ${named("ben")}, @priya_r, #scrapbook, $EUR, /help, ana@example.org, +46 70 174 06 33 and ${emoji(0)}${emoji(1)}${emoji(2)}`,
  );
  // idAt(-1) is worked out before say adds anything, so it points to the message just above, the
  // one being quoted. A message put between the two would become the target instead.
  say("ben", ">Everything at once\n\nShow-off {😁}".replace(" {😁}", " 😁"), {
    reply_to: replyTo(chat.id, script.idAt(-1)),
  });
  say(
    "tomas",
    '```ts\nexport function greet(name: string): string {\n  // Long lines scroll sideways instead of breaking: nobody likes code that wraps in the middle of a word.\n  return "Hello, " + name;\n}\n```',
  );
  // Six quoted lines, three more than the text itself promises to show at once, so there is
  // something left to unfold. The empty line separates the quote from the ordinary words after it.
  say(
    "grace",
    ">>Long quotes fold themselves.\n>>The first three lines can be read at once.\n>>The others wait until somebody taps.\n>>This is the fourth line.\n>>And this the fifth.\n>>And the last one, where the point was hidden all along.\n\nPage 214, if you want to read on",
  );
  // The word has no space or hyphen at which a line could break, so a bubble has to split it or
  // overflow.
  say(
    "yara",
    "a very long word: Donaudampfschifffahrtsgesellschaftskapitänskajütenschlüsselanhängerreparaturwerkstattöffnungszeitenaushang",
  );
  // Right-to-left text with Latin words, digits and a link inside, so the direction changes
  // several times within one line. The Hebrew message after it does the same with bold markup.
  say("farid", "نص عربي مع كلمة English في الوسط ورقم 42، ثم رابط https://example.org/exhibition");
  say("noa", "עברית עם **הדגשה** ומספר 18:30 באמצע");
  say("mei", "中文、日本語とEnglish混在のメッセージです。全部一行に。");
  say("oscar", "Three boats walk into a bar.\n\n\n\nThe bar was very low. ⛵⛵⛵");
  // Four visible signs, but many more code points: a skin tone, a family and a flag held together
  // by joiners, and a flag made of two letters. Counting string length would not give four.
  say("ulla", "👍🏽👩‍👩‍👧‍👦🏳️‍🌈🇸🇪");
  say("ana", "❤️");
  say("ben", "🔥🎉");

  say("zoe", media("photo", "harbour", "One photo with a caption", 2), {
    interaction_info: interaction({
      reactions: reactions(
        [
          ["❤", 7],
          ["🔥", 3],
          ["😁", 1],
        ],
        ["❤"],
        [idOf("ana"), idOf("ben"), idOf("priya")],
      ),
    }),
  });
  // The id is a string because it exceeds what a number holds exactly. The three album ids here
  // differ only in their last digit and would all round to the same number.
  const album = { media_album_id: "6917529027641081857" };
  // Five separate messages form one album through the shared id. Only the first has a caption, and
  // the seeds run 2, 6, 10, 14, 18.
  for (const [index, name] of ["lake", "mountain", "forest", "snow", "village"].entries()) {
    say("sam", media("album", name, index === 0 ? "Five days, five pictures" : "", index * 4 + 2), album);
  }
  // contentOf has a wider return type, so the cast names the kind before it is spread. The flag
  // comes after the spread and so wins over any value the content already has.
  say("hiro", { ...(media("photo", "cat", "||Do not open||") as td.messagePhoto), has_spoiler: true });
  const film = (video: td.video, caption: string) =>
    make<td.messageVideo>({ "@type": "messageVideo", video, caption: formatted(caption) });
  say("oscar", film(crossing(files), "The whole crossing, all two minutes of it"));
  say("oscar", film(phoneFilm(files), "And from my new phone"));
  say("oscar", film(sailing(files), "Eight seconds of calm, at 0:03 a fish"));
  say(
    "jun",
    make<td.messageAnimation>({ "@type": "messageAnimation", animation: waves(files), caption: nothing }),
  );
  say("ben", media("round"));
  say(
    "karin",
    make<td.messageVoiceNote>({
      "@type": "messageVoiceNote",
      voice_note: voice(files, 23, 5),
      caption: nothing,
    }),
  );
  say("quentin", { "@type": "messageAudio", audio: track(files, 0), caption: nothing });
  say("quentin", {
    "@type": "messageAudio",
    audio: track(files, 4),
    caption: plainText("The title is longer than the piece"),
  });
  say("priya", {
    "@type": "messageDocument",
    document: fileDocument(files, "Garden plan, third version (final) (really final).pdf"),
    caption: formatted("Please print on **both** sides"),
  });
  say("tomas", { "@type": "messageDocument", document: fileDocument(files, "notes.txt"), caption: nothing });
  // Again one id for three messages, but here the last file carries the caption, so an album can't
  // be assumed to keep its text on the first item.
  for (const name of ["Minutes.pdf", "Budget, as agreed on the boat.csv", "Map.svg"])
    say("ben", media("file", name, name === "Map.svg" ? "All that you need" : ""), {
      media_album_id: "6917529027641081858",
    });
  // Pieces 1 to 3 form an album of music under an id of its own; 0 and 4 were sent singly above.
  for (const index of [1, 2, 3])
    say(
      "quentin",
      { "@type": "messageAudio", audio: track(files, index), caption: nothing },
      { media_album_id: "6917529027641081859" },
    );
  for (const name of ["wave", "⭐", "💃"])
    say("ana", { "@type": "messageSticker", sticker: stickers.named(name), is_premium: false });
  // The thrown values are written down and not drawn, so the dice show the same faces in every
  // run.
  say("david", make<td.messageDice>({ "@type": "messageDice", emoji: "🎲", value: 6 }));
  say("david", make<td.messageDice>({ "@type": "messageDice", emoji: "🎯", value: 2 }));

  say("rosa", media("location", "harbour"));
  say("rosa", {
    "@type": "messageVenue",
    venue: {
      "@type": "venue",
      location: { "@type": "location", latitude: 57.7, longitude: 11.96, horizontal_accuracy: 0 },
      title: "The Blue Door",
      address: "Harbour Street 9, behind the fish market",
      provider: "foursquare",
      id: "blue-door",
      type: "food/coffeeshop",
    },
  });
  // The location was shared for an hour, but no seconds are left in expires_in, so it shows as one
  // that has ended.
  say("sam", {
    "@type": "messageLiveLocation",
    location: {
      "@type": "liveLocation",
      location: { "@type": "location", latitude: 57.69, longitude: 11.97, horizontal_accuracy: 12 },
      live_period: 3600,
      heading: 120,
      proximity_alert_radius: 0,
    },
    expires_in: 0,
  });
  say("ana", {
    "@type": "messageContact",
    contact: {
      "@type": "contact",
      phone_number: "467017401",
      first_name: "Quentin",
      last_name: "Dubois",
      vcard: "",
      user_id: idOf("quentin"),
    },
  });

  // The numbers beside the options are votes, and chosen is an index from 0: here it marks "Roof
  // terrace", with 9 of 18 votes.
  say(
    "priya",
    pollContent({
      question: "Where do we meet next time?",
      options: [
        ["The Blue Door", 4],
        ["Roof terrace", 9],
        ["Ben's kitchen", 5],
      ],
      chosen: 1,
      isPublic: true,
    }),
  );
  // Giving right makes it a quiz. The correct option is 0 and the chosen one 2, which shows a
  // wrong answer together with its explanation.
  say(
    "grace",
    pollContent({
      question: "How many bones does a shark have?",
      options: [
        ["0", 11],
        ["206", 3],
        ["Nobody dared to count", 6],
      ],
      right: 0,
      chosen: 2,
      explanation: "Only cartilage, and a lot of confidence.",
    }),
  );
  say(
    "yara",
    pollContent({
      question: "Which colours for the door? (more than one is fine)",
      options: [
        ["Blue", 8],
        ["Yellow", 5],
        ["Green", 7],
      ],
      allowsMore: true,
    }),
  );
  // A quiz with a right option but none chosen, so it is still waiting for an answer.
  say(
    "noa",
    pollContent({
      question: "Which tram goes to the harbour?",
      options: [
        ["5", 4],
        ["11", 9],
        ["Every tram, if you wait long enough", 2],
      ],
      right: 1,
    }),
  );
  // Closed with 12 votes on each side, so both options stand at exactly half and neither leads.
  say(
    "ben",
    pollContent({
      question: "Pineapple on pizza?",
      options: [
        ["Yes", 12],
        ["No", 12],
      ],
      isClosed: true,
    }),
  );
  // Only the first task has a completed_by and a completion date, which together mark it as done;
  // the other two are open. Task ids must be unique within the list.
  say("tomas", {
    "@type": "messageChecklist",
    list: make<td.checklist>({
      "@type": "checklist",
      title: formatted("Before the **picnic**"),
      tasks: [
        make<td.checklistTask>({
          "@type": "checklistTask",
          id: 1,
          text: plainText("Blankets"),
          completed_by: fromUser(idOf("ben")),
          completion_date: world.now() - 8_000,
        }),
        make<td.checklistTask>({ "@type": "checklistTask", id: 2, text: plainText("Something with lemon") }),
        make<td.checklistTask>({
          "@type": "checklistTask",
          id: 3,
          text: plainText("Check the weather, then ignore it"),
        }),
      ],
      others_can_mark_tasks_as_done: true,
      can_mark_tasks_as_done: true,
    }),
  });
  say("wanjiru", richPost(world));
  say("ana", "https://example.org/exhibition opens on Friday!");
  say("jun", "Here's the film: https://example.com/film");
  say("viktor", "Worth reading: https://example.org/plain");

  // The origin holds just a name and no user id, so there is no profile to open from it. The
  // original is dated 900000 seconds ago, that is ten days and ten hours.
  say("ben", media("photo", "bread", "From my favourite channel"), {
    forward_info: {
      "@type": "messageForwardInfo",
      origin: { "@type": "messageOriginHiddenUser", sender_name: "A baker who wishes to remain unnamed" },
      date: world.now() - 900_000,
      public_service_announcement_type: "",
    },
  });
  // Two back is viktor's message, as ben's forwarded bread lies between. The quote must match that
  // text: "Worth " takes six characters, so "reading" starts at position 6. Changing either
  // message or their order breaks the match.
  say("me", "I love this one", {
    reply_to: replyTo(chat.id, script.idAt(-2), {
      "@type": "textQuote",
      text: plainText("reading"),
      position: 6,
      is_manual: true,
    }),
  });

  // The amount is in cents, so 2450 means 24.50 euros. A receipt id of 0 leaves the invoice
  // unpaid.
  say("dalia", {
    "@type": "messageInvoice",
    product_info: {
      "@type": "productInfo",
      title: "Picnic fund",
      description: plainText("Lemonade for twelve people"),
      photo: photoOf(files, "food", 2),
    },
    currency: "EUR",
    total_amount: 2_450,
    start_parameter: "picnic",
    is_test: true,
    need_shipping_address: false,
    receipt_message_id: 0,
  });
  say("chidi", {
    "@type": "messageGame",
    game: make<td.game>({
      "@type": "game",
      id: "77",
      short_name: "harbour",
      title: "Harbour Master",
      text: nothing,
      description: "Park the boats. All of them.",
      photo: photoOf(files, "harbour", 4),
    }),
  });
  // Only a preview is given: size and a tiny blurred thumbnail, without the full picture, as for
  // media that hasn't been bought. A duration of 0 goes with a still image.
  say(
    "fiona",
    make<td.messagePaidMedia>({
      "@type": "messagePaidMedia",
      star_count: 5,
      media: [
        {
          "@type": "paidMediaPreview",
          width: 1280,
          height: 960,
          duration: 0,
          minithumbnail: miniature(photoPath("aurora")),
        },
      ],
      caption: plainText("Worth the wait"),
    }),
  );
  say("julia", { "@type": "messageExpiredPhoto" });
  say("julia", { "@type": "messageUnsupported" });

  // Start and end are two separate messages; the call lasted 1934 seconds, or 32 minutes and 14
  // seconds.
  say("priya", { "@type": "messageVideoChatStarted", group_call_id: 0 });
  say("priya", { "@type": "messageVideoChatEnded", duration: 1_934 });
  // Sender and removed member are the same person, which makes this a departure and not a removal.
  // The next message brings ben back.
  say("ben", { "@type": "messageChatDeleteMember", user_id: idOf("ben") });
  say("ana", { "@type": "messageChatAddMembers", member_user_ids: [idOf("ben")] });
  // The period is 604800 seconds, one week. A from_user_id of 0 means that it was set for this
  // chat and didn't come from somebody's default.
  say("priya", {
    "@type": "messageChatSetMessageAutoDeleteTime",
    message_auto_delete_time: 604_800,
    from_user_id: 0,
  });
  const pinned = say("priya", "**Next meeting:** Saturday, 15:00, roof terrace. Bring a chair.");
  // The message is put again under the same id with its flag set. The flag, the chat's list of
  // pinned ids and the service message below all describe the same pin, so they have to change
  // together.
  chat.messages.put({ ...pinned, is_pinned: true });
  chat.pinnedMessages = [pinned.id];
  say("priya", { "@type": "messagePinMessage", message_id: pinned.id });
  // An edit date 1000 seconds before now marks the message as edited, and the mention again goes
  // by id, as david has no username.
  say("ana", `${named("david")} can you bring the speaker?`, { edit_date: world.now() - 1_000 });
  say("me", "I'll ask him, he never reads this");
}
