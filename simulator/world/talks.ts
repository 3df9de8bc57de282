/*
 * Hands out talks by name, parsing a text when it is first asked for and keeping the result in a
 * map shared by the whole module. Later calls with the same name get the same object. The names
 * listed as English are joined with the everyday talk before they are kept.
 */
import { joinTalks, parseTalk, type Talk } from "../talk/Talk.ts";
import arabic from "../talk/texts/arabic.ts";
import chinese from "../talk/texts/chinese.ts";
import courier from "../talk/texts/courier.ts";
import everyday from "../talk/texts/everyday.ts";
import family from "../talk/texts/family.ts";
import french from "../talk/texts/french.ts";
import friends from "../talk/texts/friends.ts";
import german from "../talk/texts/german.ts";
import hebrew from "../talk/texts/hebrew.ts";
import hikers from "../talk/texts/hikers.ts";
import japanese from "../talk/texts/japanese.ts";
import kitchen from "../talk/texts/kitchen.ts";
import korean from "../talk/texts/korean.ts";
import morning from "../talk/texts/morning.ts";
import neighbours from "../talk/texts/neighbours.ts";
import science from "../talk/texts/science.ts";
import spanish from "../talk/texts/spanish.ts";
import trams from "../talk/texts/trams.ts";
import weather from "../talk/texts/weather.ts";
import work from "../talk/texts/work.ts";

const texts = {
  arabic,
  chinese,
  courier,
  everyday,
  family,
  french,
  friends,
  german,
  hebrew,
  hikers,
  japanese,
  kitchen,
  korean,
  morning,
  neighbours,
  science,
  spanish,
  trams,
  weather,
  work,
};

/**
 * Follows the keys of texts, so a text added there is a valid name here at once.
 */
export type TalkName = keyof typeof texts;

/** These go on with what people speak of anywhere. */
const isEnglish: ReadonlySet<TalkName> = new Set(["family", "friends", "hikers", "neighbours", "work"]);

const parsed = new Map<TalkName, Talk>();

export function talkOf(name: TalkName): Talk {
  let talk = parsed.get(name);
  if (!talk) {
    const own = parseTalk(texts[name]);
    // "work" asks for "everyday" here, which is parsed and kept on the way. That inner call ends
    // the recursion because "everyday" isn't in the set; adding it would make the function call
    // itself without end.
    talk = isEnglish.has(name) ? joinTalks(own, talkOf("everyday")) : own;
    parsed.set(name, talk);
  }
  return talk;
}
