/*
 * Turns a fixed cast of demo people into users of a simulated world. One table holds what is known
 * of each person, and its key order gives ids and phone numbers, so nothing numeric is stored
 * beside a name. Whatever the table leaves open, such as last-seen status, accent colour and extra
 * photos, is derived from a seed made of the person's key. The bulk entry point walks the table
 * and hands each entry to the builder for a single user, which fetches pictures, stickers and
 * music from the world first and then stores the finished record.
 */
import type * as td from "../../protocol/generated/td.ts";
import { track } from "../content/media.ts";
import { profilePhotos, square } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import { chance, seedOf } from "../core/random.ts";
import type { World } from "../state/World.ts";

interface Person {
  /** Which of the painted faces; by chance when absent. */
  readonly face?: number;
  /**
   * Split on spaces later: the first word becomes the first name and all the rest the last name.
   */
  readonly name: string;
  readonly username?: string;
  readonly bio?: string;
  readonly isContact?: boolean;
  readonly isPremium?: boolean;
  /**
   * Wins over face: with this set no picture is made at all, even if a face is given.
   */
  readonly hasNoPhoto?: boolean;
  /**
   * Day comes first, so [2, 9, 1996] is the second of September.
   */
  readonly birthday?: readonly [day: number, month: number, year?: number];
  readonly invites?: "nobody" | "premium";
  /** Which of the sample pieces plays on the profile. */
  readonly music?: number;
  /** Where their business is. */
  readonly address?: string;
  /** Which of the custom emoji stands beside the name. */
  readonly status?: number;
}

/** Everybody in the demo, by the short name under which the chats know them. */
export const people = {
  ana: {
    face: 14,
    name: "Ana Ferreira",
    username: "anaferreira",
    bio: "Ceramics, mostly bowls. Porto 🏺",
    isContact: true,
    birthday: [14, 3, 1991],
    music: 0,
    address: "Rua do Almada 214, 4050-032 Porto",
  },
  ben: {
    face: 16,
    name: "Ben Okafor",
    username: "benokafor",
    bio: "Bread on weekends, bridges on weekdays.",
    isContact: true,
    isPremium: true,
    status: 2,
  },
  clara: {
    face: 4,
    name: "Clara Hoffmann",
    username: "clara_h",
    bio: "Kontrabass. Immer auf der Suche nach einem Parkplatz für zwei.",
    isContact: true,
  },
  david: {
    face: 15,
    name: "David Lindqvist",
    bio: "Your brother. Yes, I did feed the cat.",
    isContact: true,
    birthday: [2, 9, 1996],
  },
  elif: {
    face: 28,
    name: "Elif Yıldız",
    username: "elifyildiz",
    bio: "Marine biologist, İzmir 🐙",
    isContact: true,
  },
  farid: {
    face: 46,
    name: "فريد المنصوري",
    username: "farid_m",
    bio: "مصوّر فوتوغرافي — أحب الصباح والقهوة",
    isContact: true,
  },
  grace: {
    face: 31,
    name: "Grace Mbeki",
    bio: "School librarian. Ask me for a book, get three.",
    isContact: true,
  },
  hiro: {
    face: 9,
    name: "佐藤 宏",
    username: "hiro_sato",
    bio: "自転車と写真。週末は山へ。",
    isContact: true,
  },
  ines: {
    face: 34,
    name: "Inés Castellanos",
    username: "inescaste",
    bio: "Traductora. Pregúntame por una palabra que no tiene traducción.",
    isContact: true,
  },
  jun: {
    face: 5,
    name: "김준호",
    username: "junho",
    bio: "등산 · 필름 카메라 · 국수",
    isContact: true,
  },
  karin: {
    face: 25,
    name: "Karin Lindqvist",
    bio: "Mum. Learning to use stickers.",
    isContact: true,
    birthday: [21, 6, 1962],
  },
  lars: { name: "Lars Lindqvist", isContact: true, hasNoPhoto: true },
  mei: {
    face: 12,
    name: "陈美玲",
    username: "meiling",
    bio: "茶、植物和一只叫豆豆的猫",
    isContact: true,
  },
  noa: {
    face: 44,
    name: "נועה ברק",
    username: "noabarak",
    bio: "מעצבת, אוהבת ים וחתולים",
    isContact: true,
  },
  oscar: {
    face: 6,
    name: "Oscar Nyström",
    username: "oscarn",
    bio: "Sails, knots, and bad puns.",
    isContact: true,
    isPremium: true,
  },
  priya: {
    face: 29,
    name: "Priya Raghunathan",
    username: "priya_r",
    bio: "Product design. Collects transit maps 🚇",
    isContact: true,
    isPremium: true,
  },
  quentin: {
    face: 27,
    name: "Quentin Dubois",
    username: "qdubois",
    bio: "Boulanger le jour, accordéoniste le soir.",
    isContact: true,
  },
  rosa: { face: 23, name: "Rosa Márquez", bio: "Neighbour, third floor. Spare keys here.", isContact: true },
  sam: {
    face: 8,
    name: "Sam Whitlock",
    username: "samwhitlock",
    bio: "Trail runner. Slow, but I get there.",
    isContact: true,
  },
  tomas: { face: 38, name: "Tomáš Novotný", username: "tnovotny", bio: "Backend, beekeeping 🐝" },
  ulla: {
    name: "Ulla Bergström-Featherstonehaugh de la Vega y Montenegro",
    bio: "The name doesn't fit on any form.",
    invites: "nobody",
    isContact: true,
    hasNoPhoto: true,
  },
  viktor: { face: 35, name: "Viktor Halász", bio: "Chess by post since 1988." },
  wanjiru: {
    face: 11,
    name: "Wanjirũ Kamau",
    username: "wanjiru",
    bio: "Agronomist. Tomatoes are my love language 🍅",
    isContact: true,
  },
  xavi: { name: "Xavi Puig", username: "xavipuig", hasNoPhoto: true },
  yara: {
    face: 45,
    name: "Yara Haddad",
    username: "yarah",
    bio: "Architect, maker of very small models.",
    invites: "premium",
    isContact: true,
    isPremium: true,
  },
  zoe: {
    face: 24,
    name: "Zoë van Dijk",
    username: "zoevd",
    bio: "Fietsen, koken, niet haasten.",
    isContact: true,
  },
  aino: { name: "Aino", hasNoPhoto: true },
  bjorn: { face: 21, name: "Björn Eriksen", username: "bjorneriksen" },
  chidi: { face: 18, name: "Chidi Eze", username: "chidieze", isContact: true },
  dalia: { face: 42, name: "Dalia Soto", username: "daliasoto" },
  emre: { face: 33, name: "Emre Demir" },
  fiona: { face: 17, name: "Fiona MacLeod", username: "fionamacleod", isContact: true },
  goran: { name: "Goran Petrović", hasNoPhoto: true },
  hana: { face: 13, name: "Hana Kovářová", username: "hanakov" },
  ivo: { face: 26, name: "Ivo Martins" },
  julia: { face: 47, name: "Júlia Almeida", username: "juliaalmeida" },
  kwame: { face: 37, name: "Kwame Asante", username: "kwame_a" },
  leila: { face: 41, name: "لیلا رستمی", username: "leila_r" },
  milo: { name: "Milo Jansen", hasNoPhoto: true },
  nadia: { face: 43, name: "Надія Коваль", username: "nadiakoval" },
} satisfies Record<string, Person>;

/**
 * Because the table is checked with satisfies and not annotated, its exact keys survive, and a
 * misspelt key passed to idOf fails to compile.
 */
export type PersonKey = keyof typeof people;
/**
 * Object.keys is typed as plain strings, hence the cast. The order is the order of writing in the
 * table, and both ids and phone numbers count on it: append new people at the end, or everyone
 * after the new entry gets another id.
 */
const personKeys = Object.keys(people) as PersonKey[];

/**
 * Ids from here on don't fit in 32 bits. They stay exact as ordinary numbers, but a bitwise
 * operator would cut them short.
 */
const firstId = 5_020_000_000;

/**
 * Position in the table, spread out by a fixed step: ana at 0 gets 5020000001, ben at 1 gets
 * 5020007920. It needs no world, so other modules can name a person's id before anybody has been
 * added.
 */
export const idOf = (key: PersonKey) => firstId + personKeys.indexOf(key) * 7_919 + 1;

/**
 * The key is the only input of the draw, while now merely shifts the times, so the kind of status
 * doesn't depend on when the world is built. The limits are tested in rising order, and each test
 * relies on the ones above having failed.
 */
function statusOf(key: string, now: number): td.UserStatus {
  const share = chance(seedOf(key), 3);
  if (share < 0.2) return { "@type": "userStatusOnline", expires: now + 290 };
  // Squaring the share makes small values much smaller, which gathers people towards recent times.
  // A share of 0.2 gives 3600 seconds, an hour ago; 0.5 gives 22500, or six and a quarter hours;
  // just under 0.75 gives about fourteen hours.
  if (share < 0.75)
    return { "@type": "userStatusOffline", was_online: now - Math.round(share * share * 90_000) };
  if (share < 0.9) return { "@type": "userStatusRecently", by_my_privacy_settings: false };
  return {
    "@type": share < 0.96 ? "userStatusLastWeek" : "userStatusLastMonth",
    by_my_privacy_settings: false,
  };
}

/**
 * A missing name and an empty one both give undefined, so a user without a username carries no
 * empty usernames object.
 */
export const usernames = (name: string | undefined): td.usernames | undefined =>
  name
    ? {
        "@type": "usernames",
        active_usernames: [name],
        disabled_usernames: [],
        editable_username: name,
        collectible_usernames: [],
      }
    : undefined;

/**
 * Builds one user and stores it together with the profile details. Id and key are separate
 * parameters, so the person needn't come from the table; the key serves here only as a seed. An
 * empty phone stands for a number that isn't known.
 */
export function addPerson(world: World, id: number, key: string, person: Person, phone = ""): td.user {
  const seed = seedOf(key);
  // "Aino" has no rest, so the last name becomes an empty string, while everything after "Ulla" is
  // joined again with spaces. The default covers the type of the destructured element; split
  // itself returns at least one piece.
  const [first = "", ...rest] = person.name.split(" ");
  // An absent face falls back to the seed, and ?? lets face 0 count as a real choice. Seeds
  // divisible by three also get two further pictures, so some profiles have several photos to leaf
  // through.
  const photos = person.hasNoPhoto
    ? undefined
    : profilePhotos(
        world.files,
        person.face ?? seed,
        seed % 3 === 0 ? [square("beach", seed), square("coffee")] : [],
      );
  // The whole set is kept under the user's id, while the user record below carries just the one
  // current photo.
  if (photos) world.users.setPhotos(id, photos.all);
  // Without a birthday all three parts are undefined and no birthdate is made. A birthday without
  // a year is still kept, with year 0 in its place.
  const [day, month, year] = person.birthday ?? [];
  // All custom emoji sets joined into one list in set order; a status is an index into it. Adding
  // or reordering sets therefore changes which emoji a person wears.
  const statuses = world.stickers.ofType("stickerTypeCustomEmoji").flatMap((set) => set.stickers);
  // Compared with undefined because 0 is a valid index. An index past the end gives undefined as
  // well, and then the user simply has no emoji status. Music is tested the same way below, where
  // ana does use piece 0.
  const status = person.status === undefined ? undefined : statuses[person.status];
  return world.users.add(
    make<td.user>({
      "@type": "user",
      id,
      first_name: first,
      last_name: rest.join(" "),
      usernames: usernames(person.username),
      phone_number: phone,
      status: statusOf(key, world.now()),
      profile_photo: photos?.photo,
      emoji_status: status && {
        "@type": "emojiStatus",
        type: { "@type": "emojiStatusTypeCustomEmoji", custom_emoji_id: status.id },
        expiration_date: 0,
      },
      accent_color_id: seed % 7,
      profile_accent_color_id: -1,
      is_contact: person.isContact ?? false,
      is_mutual_contact: person.isContact ?? false,
      is_premium: person.isPremium ?? false,
      have_access: true,
      type: { "@type": "userTypeRegular" },
    }),
    {
      bio: person.bio,
      invites: person.invites,
      birthdate: day && month ? { "@type": "birthdate", day, month, year: year ?? 0 } : undefined,
      music: person.music === undefined ? undefined : track(world.files, person.music),
      address: person.address,
    },
  );
}

/**
 * Fills the world with the entire table. Code that looks up a person in world.users by idOf has to
 * run after this.
 */
export function addPeople(world: World): void {
  for (const key of personKeys) {
    // The annotation widens the entry to Person. Without it the type is a union of the exact
    // entries, some of which lack isContact, and reading that field wouldn't compile.
    const person: Person = people[key];
    // Only contacts show a number. Each place in the table adds 13, so ana has 46701740600 and ben
    // 46701740613, and no two contacts share one.
    const phone = person.isContact ? `4670${String(1_740_600 + personKeys.indexOf(key) * 13)}` : "";
    addPerson(world, idOf(key), key, person, phone);
  }
}
