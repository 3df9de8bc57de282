/*
 * Holds the emoji of the panel as fixed data, grouped into categories whose titles are text keys,
 * to be translated where they are shown. Each category is written as one string and split once,
 * when the module is loaded.
 */
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";

interface EmojiCategory {
  readonly title: TextKey;
  readonly emoji: readonly string[];
}

/**
 * Splits at single spaces, so "😀 😃" gives two entries, while two spaces in a row or one at an end
 * would add an empty one. Signs of several code units, such as ✌️ with its variation selector,
 * stay whole because nothing is split inside them. An entry needs its selector kept when the list
 * is edited, or it may be drawn as plain text.
 */
const category = (title: TextKey, emoji: string): EmojiCategory => ({ title, emoji: emoji.split(" ") });

/** The emoji of the panel, in the order in which it shows them. */
export const emojiCatalogue: readonly EmojiCategory[] = [
  category(
    "emojiCategorySmileysAndEmotion",
    "😀 😃 😄 😁 😆 😅 🤣 😂 🙂 🙃 😉 😊 😇 🥰 😍 🤩 😘 😗 😚 😙 🥲 😋 😛 😜 🤪 😝 🤑 🤗 🤭 🤫 🤔 🤐 🤨 😐 😑 😶 😏 😒 🙄 😬 🤥 😌 😔 😪 🤤 😴 😷 🤒 🤕 🤢 🤮 🤧 🥵 🥶 🥴 😵 🤯 🤠 🥳 🥸 😎 🤓 🧐 😕 😟 🙁 😮 😯 😲 😳 🥺 😦 😧 😨 😰 😥 😢 😭 😱 😖 😣 😞 😓 😩 😫 🥱 😤 😡 😠 🤬 😈 👿 💀 💩 🤡 👻 👽 🤖 😺 😸 😹 😻 😼 😽 🙀 😿 😾",
  ),
  category(
    "emojiCategoryPeopleAndBody",
    "👋 🤚 🖐 ✋ 🖖 👌 🤏 ✌️ 🤞 🤟 🤘 🤙 👈 👉 👆 👇 ☝️ 👍 👎 ✊ 👊 🤛 🤜 👏 🙌 👐 🤲 🤝 🙏 ✍️ 💅 🤳 💪 🦾 🦵 🦶 👂 👃 🧠 👀 👁 👅 👄 💋 🩸",
  ),
  category(
    "emojiCategoryAnimalsAndNature",
    "🐶 🐱 🐭 🐹 🐰 🦊 🐻 🐼 🐨 🐯 🦁 🐮 🐷 🐸 🐵 🙈 🙉 🙊 🐔 🐧 🐦 🐤 🦆 🦅 🦉 🐺 🐗 🐴 🦄 🐝 🐛 🦋 🐌 🐞 🐜 🕷 🐢 🐍 🦎 🐙 🦑 🦐 🦀 🐡 🐠 🐟 🐬 🐳 🐋 🦈 🐊 🐅 🐆 🦓 🦍 🐘 🦏 🐪 🐫 🦒 🌵 🎄 🌲 🌳 🌴 🌱 🌿 🍀 🍂 🍁 🌾 🌺 🌻 🌹 🌷 🌸 💐 🌼 🌍 🌙 ⭐️ 🌟 ✨ ⚡️ 🔥 🌈 ☀️ ⛅️ ☁️ 🌧 ❄️ 💧 🌊",
  ),
  category(
    "emojiCategoryFoodAndDrink",
    "🍏 🍎 🍐 🍊 🍋 🍌 🍉 🍇 🍓 🫐 🍈 🍒 🍑 🥭 🍍 🥥 🥝 🍅 🥑 🍆 🥔 🥕 🌽 🌶 🥒 🥬 🥦 🧄 🧅 🍄 🥜 🌰 🍞 🥐 🥖 🥨 🧀 🥚 🍳 🧇 🥞 🥓 🍔 🍟 🍕 🌭 🥪 🌮 🌯 🥙 🍜 🍝 🍣 🍱 🍛 🍚 🍙 🍘 🍢 🍡 🍧 🍨 🍦 🥧 🧁 🍰 🎂 🍮 🍭 🍬 🍫 🍿 🍩 🍪 ☕️ 🍵 🧃 🥤 🍶 🍺 🍻 🥂 🍷 🥃 🍸 🍹 🍾",
  ),
  category(
    "emojiCategoryActivitiesAndSports",
    "⚽️ 🏀 🏈 ⚾️ 🥎 🎾 🏐 🏉 🥏 🎱 🏓 🏸 🥅 🏒 🏑 🥍 🏏 ⛳️ 🏹 🎣 🥊 🥋 ⛸ 🛷 🎿 ⛷ 🏂 🏋️ 🤼 🤸 ⛹️ 🤺 🏌️ 🏇 🧘 🏄 🏊 🤽 🚣 🚴 🚵 🎽 🏅 🥇 🥈 🥉 🏆 🎖 🎯 🎲 🎮 🎰 🎳 🎤 🎧 🎼 🎹 🥁 🎷 🎺 🎸 🎻 🎬 🎨 🎭",
  ),
  category(
    "emojiCategoryTravelAndPlaces",
    "🚗 🚕 🚙 🚌 🚎 🏎 🚓 🚑 🚒 🚐 🚚 🚛 🚜 🏍 🛵 🚲 🛴 🚨 🚔 🚍 🚖 🚉 🚄 🚅 🚆 🚇 🚈 🚂 🚊 🚝 ✈️ 🛫 🛬 🚀 🛸 🚁 ⛵️ 🚤 🛳 ⛴ 🚢 ⚓️ 🗺 🗽 🗼 🏰 🏯 🏟 🎡 🎢 🎠 ⛲️ ⛱ 🏖 🏝 🏔 ⛰ 🌋 🗻 🏕 🏠 🏡 🏢 🏬 🏣 🏤 🏥 🏦 🏨 🏪 🏫 🌆 🌃 🌉 🌁",
  ),
  category(
    "emojiCategoryObjects",
    "⌚️ 📱 💻 ⌨️ 🖥 🖨 🖱 🕹 💽 💾 📷 📸 📹 🎥 📞 ☎️ 📟 📠 📺 📻 🧭 ⏰ ⏳ 📡 🔋 🔌 💡 🔦 🕯 🧯 💸 💵 💴 💶 💷 💰 💳 💎 ⚖️ 🔧 🔨 🛠 ⛏ 🔩 ⚙️ 🧱 ⛓ 🧲 🔫 💣 🔪 🛡 🚬 🔮 📿 💊 💉 🩺 🌡 🧴 🧷 🧹 🧺 🧻 🚽 🚿 🛁 🧼 🪥 🔑 🗝 🚪 🛋 🛏 🖼 🛍 🎁 🎈 🎀 🎊 🎉 ✉️ 📦 📫 📝 📌 📎 📐 📏 ✂️ 📚 📖 🔖 🔗",
  ),
  category(
    "emojiCategorySymbols",
    "❤️ 🧡 💛 💚 💙 💜 🖤 🤍 🤎 💔 ❣️ 💕 💞 💓 💗 💖 💘 💝 💟 ☮️ ✝️ ☪️ 🕉 ☸️ ✡️ 🔯 ♈️ ♉️ ♊️ ♋️ ♌️ ♍️ ♎️ ♏️ ♐️ ♑️ ♒️ ♓️ 🆔 ⚛️ 🉑 ☢️ ☣️ ✅ ❌ ❎ ➕ ➖ ➗ ✖️ ♾ ‼️ ⁉️ ❓ ❗️ 〰️ 💯 🔅 🔆 🔱 ⚜️ 🔰 ✳️ ✴️ ❇️ ©️ ®️ ™️ 🔟 🔢 ▶️ ⏸",
  ),
];
