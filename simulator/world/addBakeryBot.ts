/*
 * Sets up a bot with a shop as its mini app, and the short talk that its chat begins with. The
 * script writes the start, a message with a lasting keyboard and a welcome with a button. After
 * that the chat's answer function replies to whatever is sent: an order gets a confirmation,
 * anything else the welcome again.
 */
import type * as td from "../../protocol/generated/td.ts";
import { chatPhotoInfo, square } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import { openPrivateChat } from "../state/openPrivateChat.ts";
import type { World } from "../state/World.ts";
import { formatted } from "../text/markup.ts";
import { usernames } from "./people.ts";
import { Script } from "./Script.ts";

const bakeryBot = 5_900_000_002;
/**
 * The place in this list is what gives a number in an order its meaning, so reordering it changes
 * what existing order texts stand for.
 */
const goods = ["slow bread", "cake of the day", "coffee"];

/** A bot with a mini app, in which people order. */
export function addBakeryBot(world: World, shop: string): void {
  world.users.add(
    make<td.user>({
      "@type": "user",
      id: bakeryBot,
      first_name: "Corner Bakery",
      usernames: usernames("corner_bakery_bot"),
      status: { "@type": "userStatusRecently", by_my_privacy_settings: false },
      profile_photo: { ...chatPhotoInfo(world.files, square("bread")), "@type": "profilePhoto", id: "7800" },
      have_access: true,
      type: make<td.userTypeBot>({ "@type": "userTypeBot", has_main_web_app: true, active_user_count: 640 }),
    }),
    {
      bio: "Bread, cake and coffee. Order here, pick it up at the corner.",
      commands: [["start", "see what there is"]],
      menu: { "@type": "botMenuButton", text: "Shop", url: `menu://${shop}/` },
    },
  );
  const chat = openPrivateChat(world, bakeryBot);
  const script = new Script(world, chat, 45, 8);
  script.say("me", "/start");
  // The returned message is kept because the chat's record has to name the message whose keyboard
  // is shown.
  const keyboard = script.say(bakeryBot, "Good morning! The ovens are warm.", {
    reply_markup: make<td.replyMarkupShowKeyboard>({
      "@type": "replyMarkupShowKeyboard",
      rows: [
        [
          make<td.keyboardButton>({
            "@type": "keyboardButton",
            text: "Order something",
            style: { "@type": "buttonStyleDefault" },
            type: { "@type": "keyboardButtonTypeWebApp", url: `${shop}/?keyboard#kb` },
          }),
        ],
      ],
      resize_keyboard: true,
      is_persistent: true,
      is_personal: true,
    }),
  });
  const { content, reply_markup } = welcome(shop);
  script.say(bakeryBot, content, { reply_markup });
  // Spreads the record as it stands after the script, so that anything changed in it meanwhile is
  // kept.
  chat.record = { ...chat.record, reply_markup_message_id: keyboard.id };
  chat.keepLocal(Number.POSITIVE_INFINITY);
  world.chats.add(chat);
  // Content other than text counts as an empty text, which is no order and so leads to the
  // welcome.
  chat.answer = ({ content }) =>
    answerTo(content["@type"] === "messageText" ? content.text.text : "") ?? welcome(shop);
}

type Answer = Pick<td.message, "content" | "reply_markup">;

const said = (text: string): Answer => ({ content: { "@type": "messageText", text: formatted(text) } });

/**
 * Made anew for each use, as the text and the address of the shop are put together here for both
 * the first talk and later answers.
 */
function welcome(shop: string): Answer {
  const button = make<td.inlineKeyboardButton>({
    "@type": "inlineKeyboardButton",
    text: "Open the shop",
    style: { "@type": "buttonStyleDefault" },
    type: { "@type": "inlineKeyboardButtonTypeWebApp", url: `${shop}/` },
  });
  return {
    ...said("Have a look at what came out of the oven today."),
    reply_markup: { "@type": "replyMarkupInlineKeyboard", rows: [[button]] },
  };
}

/** An order comes as "order-2-0-1", by itself or behind "/start". */
function answerTo(text: string): Answer | null {
  // From "/start order-2-0-1" the group takes "-2-0-1"; splitting gives an empty first part, which
  // slice drops, and leaves 2, 0 and 1. The order has to stand at the end of the text.
  const counts = /\border((?:-\d+)+)$/.exec(text)?.[1]?.split("-").slice(1).map(Number);
  if (!counts) return null;
  // A count of zero, or one that is missing, leaves its line out, and counts beyond the list of
  // goods are ignored. 2, 0 and 1 give "2 × slow bread" and "1 × coffee".
  const lines = goods.flatMap((name, index) => (counts[index] ? [`${counts[index]} × ${name}`] : []));
  return said(`**Thank you!** We put this aside for you:\n\n${lines.join("\n")}\n\nReady in 20 minutes.`);
}
