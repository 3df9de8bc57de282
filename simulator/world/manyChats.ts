/*
 * Produces bulk chats, channels and contacts for a world that should feel crowded. Every entry
 * derives from its loop index, which gives it an id in a range of its own and steers the draws for
 * names, pictures and ages. Chats and contacts are topped up to a total, whereas channels are
 * added on top of whatever exists.
 */
import { chance, pick, whole } from "../core/random.ts";
import type { World } from "../state/World.ts";
import { addGroup, addPrivateChatWith } from "./addChats.ts";
import { addPerson } from "./people.ts";
import type { TalkName } from "./talks.ts";

export const firstNames =
  "Ada Alma Bo Carla Dino Edda Femi Gil Hedda Ilse Jonas Kaya Liv Marek Nils Oona Paolo Runa Selma Tariq Uma Vera Wim Yuki Zora".split(
    " ",
  );
export const lastNames =
  "Adler Bakker Costa Dahl Egger Falk Grassi Holm Ivanova Jokela Kowal Lund Moreau Nakata Oduya Prins Quist Rossi Saito Tamm Urban Visser Winter Yilmaz Zeller".split(
    " ",
  );
/**
 * Split at bars because some entries contain spaces. Fifteen themes and twelve locations make 180
 * titles, so titles may repeat and ids have to tell the chats apart.
 */
const themes =
  "Chess|Choir|Old maps|Running|Film night|Book club|Bicycle repair|Stargazing|Pottery|Allotment|School class|Reunion|House move|Surf|Birds".split(
    "|",
  );
const locations =
  "North|South|by the canal|Tuesday|Thursday|beginners|the old crew|2019|2024|neighbours|uptown|harbour side".split(
    "|",
  );
const talks: readonly TalkName[] = [
  "friends",
  "neighbours",
  "hikers",
  "work",
  "family",
  "german",
  "french",
  "spanish",
];
const pictures =
  "lake mountain city coffee books tram flowers harbour beach forest village snow garden bicycle bread food".split(
    " ",
  );

const news: readonly TalkName[] = ["courier", "kitchen", "science", "trams", "weather"];

const firstChannel = 1_650_000_000;
/**
 * User ids go beyond 32 bits, so they must not pass through bitwise operators. Chats take every
 * thirteenth number, which leaves room for about 30.7 million of them before firstContact.
 */
const firstUser = 5_400_000_000;
const firstContact = 5_800_000_000;
const firstGroup = 1_700_000_000;

/** Chats as a long and sociable life leaves them behind, until the account has `total`. */
export function addManyChats(world: World, total: number): void {
  // Taken once before the loop, as the loop itself adds chats. With 40 present and a total of 100
  // it runs 60 times; with a total of 40 or less, not at all.
  const present = [...world.chats.all].length;
  for (let i = 0; i < total - present; i++) {
    const talk = pick(talks, 11, i);
    // Each chat is 37 minutes older than the one before, apart from the random part: index 10
    // starts from 200 + 370 = 570 minutes.
    const ago = 200 + i * 37 + whole(30, 5, i);
    const unread = chance(6, i) > 0.85 ? 1 + whole(40, 7, i) : 0;
    const common = { talk, ago, unread, count: 60 + whole(500, 8, i), isMuted: chance(9, i) > 0.7 };
    // Every third chat is a group. Index 3 makes one, index 4 a contact without a photo, and index
    // 5 a person who is no contact.
    if (i % 3 === 0) {
      const title = `${pick(themes, 1, i)} ${pick(locations, 2, i)}`;
      addGroup(
        world,
        {
          ...common,
          title,
          id: firstGroup + i,
          kind: "super",
          members: ["ana", "ben", "grace"],
          picture: pick(pictures, 3, i),
        },
        common.count,
      );
    } else {
      const id = firstUser + i * 13;
      const name = nameOf(i);
      addPerson(world, id, `${name} ${i}`, { name, isContact: i % 5 > 0, hasNoPhoto: i % 4 === 0 });
      addPrivateChatWith(world, id, common);
    }
  }
}

/** Channels that publish as often as real ones; half of them have only their newest post on the disk. */
export function addManyChannels(world: World, count: number): void {
  for (let i = 0; i < count; i++) {
    // The exponent spreads ages unevenly: 0 gives 5 minutes and 250 about 706, before the extra
    // minutes. The const assertion keeps kind as the literal "channel", which the plan's type
    // demands.
    const plan = {
      title: `${pick(themes, 1, i)} ${pick(locations, 2, i)}`,
      id: firstChannel + i,
      kind: "channel",
      talk: pick(news, 3, i),
      members: [],
      memberCount: 100 + whole(90_000, 4, i),
      count: 50 + whole(500, 8, i),
      // Some write every hour, most every other day.
      ago: Math.round(5 * 1.02 ** whole(500, 5, i)) + whole(60, 6, i),
      perDay: 1 + whole(12, 7, i),
      picture: pick(pictures, 9, i),
      local: i % 2 === 0 ? 1 : 100,
    } as const;
    addGroup(world, plan, plan.count);
  }
}

/** People whom one met once and never wrote to, until there are `total` contacts. */
export function addManyContacts(world: World, total: number): void {
  // Includes contacts that came with generated chats, not just the named people.
  const present = [...world.users.all].filter((user) => user.is_contact).length;
  for (let i = 0; i < total - present; i++) {
    const name = nameOf(i);
    addPerson(world, firstContact + i, `${name} ${i}`, { name, isContact: true, hasNoPhoto: i % 4 === 0 });
  }
}

/**
 * Yields at most 25 * 25 = 625 names, so callers append the index to keep their keys distinct.
 */
const nameOf = (i: number) => `${pick(firstNames, 3, i)} ${pick(lastNames, 4, i)}`;
