import { digitValue } from "../digitValue.ts";
import { sameHan } from "./sameHan.ts";

/** After an equals sign what the letters before it become. */
const written = `
ß=ss æ=ae œ=oe ø=o đ=d ð=d þ=th ł=l ħ=h ı=i ŧ=t ŋ=n ə=e ɛ=e ɔ=o ɓ=b ɖɗ=d ƙ=k ɣ=g ƴ=y ƒ=f ȷ=j
ς=σ
і=и є=е ґғ=г қҡ=к ң=н үұ=у ө=о ә=а һҳ=х ҷ=ч ҙ=з ҫ=с ј=и
ך=כ ם=מ ן=נ ף=פ ץ=צ װ=וו ױ=וי ײ=יי
ىیےێې=ي ةهھہەۃۀ=ه کڪ=ك ۆ=و ں=ن ڕ=ر ڵ=ل ء=
ぁ=あ ぃ=い ぅ=う ぇ=え ぉ=お っ=つ ゃ=や ゅ=ゆ ょ=よ ゎ=わ ゕ=か ゖ=け
ँ=ं ൺ=ണ് ൻ=ന് ർ=ര് ൽ=ല് ൾ=ള് ൿ=ക്
`;

const smallCapitals = "ᴀʙᴄᴅᴇꜰɢʜɪᴊᴋʟᴍɴᴏᴘ-ʀꜱᴛᴜᴠᴡ-ʏᴢ";

/** The consonants that can end a Korean syllable, in Unicode's order: while one types, they may begin the next one. */
const endsOfSyllables =
  "ㄱ ㄲ ㄱㅅ ㄴ ㄴㅈ ㄴㅎ ㄷ ㄹ ㄹㄱ ㄹㅁ ㄹㅂ ㄹㅅ ㄹㅌ ㄹㅍ ㄹㅎ ㅁ ㅂ ㅂㅅ ㅅ ㅆ ㅇ ㅈ ㅊ ㅋ ㅌ ㅍ ㅎ";

/**
 * What no letter needs to be known by: accents, points and vowel signs that people may leave out, dots that make another
 * sound of a letter, tone marks, what nobody sees. Where vowels are marks that everybody writes, they stay.
 */
const marks = new RegExp(
  [
    String.raw`(?=[\p{sc=Inherited}\p{sc=Latin}\p{sc=Greek}\p{sc=Cyrillic}\p{sc=Arabic}\p{sc=Hebrew}\p{sc=Syriac}])\p{M}`,
    String.raw`[\u093c\u09bc\u0a3c\u0abc\u0b3c\u0cbc\u0e47-\u0e4e\u0ec8-\u0ecc]`,
    String.raw`[\p{Default_Ignorable_Code_Point}\p{Emoji_Modifier}\u02b0-\u02ff\u0640]`,
  ].join("|"),
  "gu",
);

const letters = new Map<string, string>();

function same(others: string, letter: string): void {
  for (const other of others) if (other !== letter) letters.set(other, letter);
}

for (const pair of written.trim().split(/\s+/)) {
  const [others = "", letter = ""] = pair.split("=");
  same(others.normalize("NFKD").replace(marks, ""), letter);
}
for (const group of sameHan.trim().split(/\s+/)) same(group, Array.from(group)[0]!);
endsOfSyllables.split(" ").forEach((end, index) => {
  letters.set(String.fromCharCode(0x11a8 + index), end.normalize("NFKD"));
});
for (let code = 0x30a1; code <= 0x30f6; code += 1) {
  const hiragana = String.fromCharCode(code - 0x60);
  letters.set(String.fromCharCode(code), letters.get(hiragana) ?? hiragana);
}
for (let index = 0; index < 26; index += 1) {
  const letter = String.fromCharCode(97 + index);
  // White on black, round and square.
  same(`${smallCapitals[index]}${String.fromCodePoint(0x1f150 + index, 0x1f170 + index)}`, letter);
}

/**
 * A text as one compares it to find something by its name: without case and accents, and with one form for what can be
 * written in several.
 */
export function plainLetters(text: string): string {
  if (/^[\0-\x7f]*$/.test(text)) return text.toLowerCase();
  return (
    text
      .normalize("NFKD")
      .toLowerCase()
      .replace(marks, "")
      // It stands for the character before it.
      .replace(/(.)々/gu, "$1$1")
      // One letter in Armenian, of which capitals make two.
      .replace(/եւ/g, "եվ")
      .replace(/[^\0-\x7f]/gu, plainLetter)
  );
}

function plainLetter(letter: string): string {
  const known = letters.get(letter);
  if (known !== undefined) return known;
  const plain = String(digitValue(letter) ?? letter);
  letters.set(letter, plain);
  return plain;
}
