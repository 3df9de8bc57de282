/*
 * Holds the tables from which the demo's chats are built: one list for private chats, one for
 * groups and channels, with the shape their entries must have. Nothing is computed here. The world
 * builder walks the private list first and the group list second, handing each entry to a function
 * that creates the chat, and picks a few groups by title for extra content. People and talks are
 * referred to by typed keys, so a misspelt one fails to compile, while ids, titles and pictures
 * are plain values that the compiler can't check.
 */
import type { PersonKey } from "./people.ts";
import type { TalkName } from "./talks.ts";

/**
 * What both kinds of chat share. The generator of many chats fills the same fields once and uses
 * them for a group or for a private chat, so a required field added here has to be supplied there
 * too.
 */
interface Common {
  /**
   * Selects the conversation that the messages are drawn from. Several chats may use the same one,
   * as the four channels and groups on hikers and morning do.
   */
  readonly talk: TalkName;
  /**
   * Length of the whole history. Scrapbook has 0 because its messages are put in by a step of its
   * own after the group is created.
   */
  readonly count: number;
  /** Minutes since the last message. */
  readonly ago: number;
  /**
   * Stays below count in each plan, since unread messages are part of the history: 1,284 of
   * 200,000 in Canal Street 14. The private plans leave it out and list their unread texts in last
   * instead.
   */
  readonly unread?: number;
  /**
   * A rate, where count is a total. At 220 a day, the 200,000 messages of Canal Street 14 amount
   * to about 909 days, so raising one without the other changes how long a past the numbers
   * describe.
   */
  readonly perDay?: number;
  readonly isMuted?: boolean;
  /**
   * Set on two private chats and one basic group, so that the archive holds both kinds.
   */
  readonly isArchived?: boolean;
  /**
   * Numbered across both lists, not within one: Lindqvists has 1 and Ana has 2. A new pinned chat
   * needs a number that neither list uses.
   */
  readonly pin?: number;
  /**
   * Text typed but not sent. Ben's breaks off in the middle of a sentence on purpose of the scene:
   * it is unfinished input, not a message of the history.
   */
  readonly draft?: string;
  /**
   * Counts among the unread messages, so it can't sensibly exceed unread: Canal Street 14 has 1
   * mention in 1,284.
   */
  readonly mentions?: number;
}

/**
 * One entry per person. A private chat is identified by its user, so two entries with the same
 * person would describe one and the same chat.
 */
export interface PrivatePlan extends Common {
  /**
   * A key, not a user id; the numeric id is looked up from it when the world is built.
   */
  readonly with: PersonKey;
  /** What the other one wrote last, unread. */
  readonly last?: readonly string[];
  /** The error that answers whatever is sent here. */
  readonly refuses?: string;
}

/** Chats with one person each, as they stand when the demo begins. */
export const privatePlans: readonly PrivatePlan[] = [
  {
    with: "ana",
    talk: "friends",
    count: 4_200,
    ago: 9,
    pin: 2,
    last: [
      "The kiln is open!! Come and look before I sell the blue ones",
      "Also: do you still have my big scarf?",
    ],
  },
  { with: "karin", talk: "family", count: 900, ago: 41, last: ["Did you eat something warm today?"] },
  {
    with: "ben",
    talk: "friends",
    count: 12_000,
    ago: 65,
    draft: "I could come by at six, if that's not too",
  },
  {
    with: "mei",
    talk: "chinese",
    count: 2_500,
    ago: 88,
    last: ["豆豆把茶罐打翻了", "现在整个厨房都是茉莉花的味道 🌼", "你周六几点到？"],
  },
  { with: "oscar", talk: "hikers", count: 640, ago: 130 },
  { with: "clara", talk: "german", count: 1_100, ago: 200 },
  {
    with: "farid",
    talk: "arabic",
    count: 800,
    ago: 260,
    last: ["وصلت الصور من المعمل، سأريك إياها غدًا إن شاء الله"],
  },
  { with: "noa", talk: "hebrew", count: 450, ago: 300 },
  { with: "hiro", talk: "japanese", count: 700, ago: 420 },
  { with: "jun", talk: "korean", count: 520, ago: 900 },
  { with: "quentin", talk: "french", count: 610, ago: 1_300 },
  { with: "ines", talk: "spanish", count: 980, ago: 1_500 },
  { with: "david", talk: "family", count: 3_000, ago: 1_650 },
  { with: "ulla", talk: "friends", count: 75, ago: 2_000 },
  { with: "priya", talk: "work", count: 2_100, ago: 2_300 },
  { with: "rosa", talk: "neighbours", count: 130, ago: 3_500 },
  { with: "sam", talk: "hikers", count: 90, ago: 5_800 },
  { with: "grace", talk: "friends", count: 300, ago: 9_000 },
  { with: "wanjiru", talk: "neighbours", count: 45, ago: 14_000 },
  { with: "yara", talk: "friends", count: 210, ago: 21_000 },
  { with: "zoe", talk: "friends", count: 33, ago: 44_000 },
  {
    with: "viktor",
    talk: "friends",
    count: 18,
    ago: 90_000,
    isArchived: true,
    refuses: "USER_PRIVACY_RESTRICTED",
  },
  { with: "xavi", talk: "spanish", count: 60, ago: 130_000, isArchived: true },
];

/**
 * Covers basic groups, supergroups and channels in one shape, so some fields make sense for one
 * kind alone, such as slowMode for a supergroup or isNews for a channel.
 */
export interface GroupPlan extends Common {
  /**
   * More than a label: the world builder compares it with Scrapbook, Slow Kitchen and The Canal
   * Courier to decide on extra content. Renaming one of these here alone leaves that content out
   * without an error.
   */
  readonly title: string;
  /**
   * Must be unique within its kind's number space. Supergroups and channels share one, here from
   * 1,420,000,014 upwards; the generated channels begin at 1,650,000,000, the photo diary sits at
   * 1,699,000,001 and the generated groups begin at 1,700,000,000. Basic groups use small numbers
   * such as 1,001.
   */
  readonly id: number;
  /**
   * Decides more than the look: in the protocol a channel is a supergroup with a flag, while a
   * basic group is a type of its own.
   */
  readonly kind: "basic" | "super" | "channel";
  /**
   * The people known by name. Channels leave it empty, since their posts come from the channel
   * itself.
   */
  readonly members: readonly PersonKey[];
  /**
   * The size to report when it is larger than the list of names: Canal Street 14 names 11 people
   * and reports 34. Each channel sets it, having no names to count.
   */
  readonly memberCount?: number;
  /**
   * Name of a scene, as a plain string, so a wrong name isn't caught by the compiler.
   */
  readonly picture?: string;
  /**
   * Gives the chat a public name. Each foreign plan has one, as a chat that the user hasn't joined
   * must be public to be found.
   */
  readonly username?: string;
  readonly description?: string;
  /**
   * Excludes status, which is meant for the other roles; no plan sets both.
   */
  readonly isOwner?: boolean;
  /** Seconds between two messages of one member. */
  readonly slowMode?: number;
  /** Stars that a member pays for each message. */
  readonly price?: number;
  /** How many of the newest messages are on the disk. */
  readonly local?: number;
  /** A channel that goes on publishing in a lively world. */
  readonly isNews?: boolean;
  /** Names of a forum's topics; the first is the general one. */
  readonly topics?: readonly string[];
  /**
   * Keys must repeat a name from topics letter for letter, emoji included, because the type
   * accepts any string. A topic that isn't mentioned, such as Harvest swap, has no special state,
   * and one topic can have just one state.
   */
  readonly topicStates?: Readonly<Record<string, "pinned" | "closed" | "muted">>;
  readonly isVerified?: boolean;
  /** Members may send photos, and nothing else. */
  readonly isForPhotos?: boolean;
  /** Nothing may be copied or forwarded. */
  readonly isProtected?: boolean;
  /** A public group or channel that the user hasn't joined. */
  readonly isForeign?: boolean;
  /** What the user is there, when that isn't an ordinary member or the owner. */
  readonly status?: "administrator" | "banned";
}

/**
 * Built in this order, after the private chats. Between them the entries cover the three kinds,
 * several scripts and the special cases: slow mode, paid messages, photos only, protected content,
 * topics, and chats that the user owns, hasn't joined or is banned from.
 */
export const groupPlans: readonly GroupPlan[] = [
  {
    title: "Lindqvists",
    id: 1_001,
    kind: "basic",
    talk: "family",
    members: ["karin", "lars", "david"],
    count: 5_000,
    ago: 12,
    unread: 4,
    pin: 1,
    picture: "village",
  },
  {
    title: "Canal Street 14",
    id: 1_420_000_014,
    kind: "super",
    talk: "neighbours",
    members: ["rosa", "tomas", "ben", "wanjiru", "aino", "bjorn", "grace", "ulla", "emre", "hana", "goran"],
    memberCount: 34,
    count: 200_000,
    ago: 7,
    unread: 1_284,
    perDay: 220,
    mentions: 1,
    picture: "harbour",
    description: "Our house, our courtyard, our bicycle cellar. Be nice to the plumber.",
    isOwner: true,
  },
  {
    title: "Slow Hikers",
    id: 1_420_000_102,
    kind: "super",
    talk: "hikers",
    members: ["oscar", "sam", "fiona", "jun", "hiro", "zoe", "chidi", "dalia", "kwame"],
    memberCount: 218,
    count: 48_000,
    ago: 25,
    unread: 37,
    perDay: 90,
    picture: "mountain",
    username: "slowhikers",
    description: "We walk, we talk, we stop for cake.",
  },
  {
    title: "Transit app",
    id: 1_420_000_233,
    kind: "super",
    talk: "work",
    members: ["priya", "tomas", "emre", "nadia", "julia"],
    count: 31_000,
    ago: 55,
    perDay: 70,
    picture: "tram",
  },
  {
    title: "Hausmusik am Kanal 🎻",
    isProtected: true,
    slowMode: 30,
    id: 1_420_000_350,
    kind: "super",
    talk: "german",
    members: ["clara", "quentin", "milo", "hana"],
    count: 2_600,
    ago: 150,
    unread: 5,
    isMuted: true,
    picture: "books",
  },
  {
    title: "周末茶会",
    id: 1_420_000_411,
    kind: "super",
    talk: "chinese",
    members: ["mei", "jun", "hiro"],
    count: 9_000,
    ago: 240,
    unread: 12,
    picture: "coffee",
  },
  {
    title: "Cocina de los jueves",
    price: 5,
    id: 1_420_000_512,
    kind: "super",
    talk: "spanish",
    members: ["ines", "xavi", "dalia", "ivo"],
    count: 3_300,
    ago: 610,
    picture: "food",
  },
  {
    title: "مصوّرو الصباح",
    id: 1_420_000_600,
    kind: "super",
    talk: "arabic",
    members: ["farid", "yara", "leila"],
    count: 4_100,
    ago: 700,
    unread: 8,
    picture: "aurora",
  },
  {
    title: "自転車と写真",
    isForPhotos: true,
    id: 1_420_000_610,
    kind: "super",
    talk: "japanese",
    members: ["hiro", "mei", "kwame"],
    count: 2_000,
    ago: 1_800,
    picture: "bicycle",
  },
  {
    title: "Le marché du samedi",
    id: 1_420_000_620,
    kind: "super",
    talk: "french",
    members: ["quentin", "ana", "ivo"],
    count: 1_700,
    ago: 2_900,
    isMuted: true,
    unread: 21,
    picture: "bread",
  },
  {
    title: "Community Garden",
    id: 1_420_000_700,
    kind: "super",
    talk: "neighbours",
    members: ["wanjiru", "rosa", "grace", "aino", "hana", "kwame", "emre"],
    memberCount: 412,
    count: 6_000,
    ago: 95,
    unread: 16,
    perDay: 60,
    picture: "garden",
    username: "communitygarden",
    status: "administrator",
    description: "Beds, bees and a shared wheelbarrow.",
    topics: ["General", "Seeds & seedlings", "Tools", "Harvest swap", "Bees 🐝", "Rain, and the lack of it"],
    topicStates: { Tools: "pinned", "Bees 🐝": "muted", "Rain, and the lack of it": "closed" },
  },
  {
    title: "Slow Kitchen",
    id: 1_420_000_800,
    kind: "channel",
    talk: "kitchen",
    members: [],
    memberCount: 48_213,
    count: 1_900,
    ago: 180,
    unread: 2,
    perDay: 3,
    picture: "food",
    username: "slowkitchen",
    description: "Recipes for people who have time, or would like to.",
    isVerified: true,
  },
  {
    title: "City Trams",
    id: 1_420_000_810,
    kind: "channel",
    talk: "trams",
    members: [],
    memberCount: 126_900,
    count: 22_000,
    ago: 33,
    unread: 148,
    perDay: 14,
    isMuted: true,
    picture: "tram",
    username: "citytrams",
    description: "Delays, diversions and lost trombones.",
    isVerified: true,
  },
  {
    title: "The Canal Courier",
    id: 1_420_000_880,
    kind: "channel",
    talk: "courier",
    members: [],
    memberCount: 31_870,
    count: 4_208,
    ago: 78,
    unread: 5,
    perDay: 9,
    isNews: true,
    isMuted: true,
    picture: "harbour",
    username: "canalcourier",
    description: "What happened in town, before breakfast.",
    isVerified: true,
  },
  {
    title: "Weather, Roughly",
    id: 1_420_000_860,
    kind: "channel",
    talk: "weather",
    members: [],
    memberCount: 18_402,
    count: 1_302,
    ago: 112,
    unread: 1,
    perDay: 3,
    isMuted: true,
    picture: "lake",
    username: "weatherroughly",
    description: "We look out of the window, so that you needn't.",
  },
  {
    title: "Small Science",
    id: 1_420_000_870,
    kind: "channel",
    talk: "science",
    members: [],
    memberCount: 72_115,
    count: 904,
    ago: 145,
    unread: 2,
    perDay: 4,
    isNews: true,
    isMuted: true,
    picture: "aurora",
    username: "smallscience",
    description: "One thing you didn't know, in the length of a coffee.",
  },
  {
    title: "Mara's Plants",
    id: 1_420_000_830,
    kind: "channel",
    talk: "morning",
    members: [],
    memberCount: 61,
    count: 140,
    ago: 4_400,
    perDay: 1,
    picture: "flowers",
    username: "marasplants",
    description: "Proof that they are alive.",
    isOwner: true,
  },
  {
    title: "Morning Light",
    id: 1_420_000_820,
    kind: "channel",
    talk: "morning",
    members: [],
    memberCount: 9_740,
    count: 3_100,
    ago: 1_000,
    perDay: 2,
    picture: "aurora",
    username: "morninglight",
    description: "One picture a day, before breakfast.",
    isForeign: true,
  },
  {
    title: "Tram Spotters Worldwide",
    id: 1_420_000_840,
    kind: "super",
    talk: "hikers",
    members: ["emre", "julia", "goran"],
    memberCount: 200_000,
    count: 900,
    ago: 3,
    picture: "tram",
    username: "tramspotters",
    description: "Everybody who ever looked up when a tram went by.",
    isForeign: true,
  },
  {
    title: "Harbour Choir",
    id: 1_420_000_850,
    kind: "super",
    talk: "neighbours",
    members: ["viktor", "milo"],
    memberCount: 41,
    count: 400,
    ago: 50,
    picture: "harbour",
    username: "harbourchoir",
    description: "No solos.",
    isForeign: true,
    status: "banned",
  },
  {
    title: "Scrapbook",
    id: 1_420_000_900,
    kind: "super",
    talk: "friends",
    members: [
      "priya",
      "ana",
      "ben",
      "tomas",
      "grace",
      "yara",
      "farid",
      "noa",
      "mei",
      "oscar",
      "ulla",
      "zoe",
      "sam",
      "hiro",
      "jun",
      "karin",
      "quentin",
      "david",
      "rosa",
      "wanjiru",
      "viktor",
      "dalia",
      "chidi",
      "fiona",
      "julia",
    ],
    count: 0,
    ago: 0,
    picture: "books",
    description: "One of everything.",
  },
  {
    title: "Gift for Mum (she mustn't see this!)",
    id: 1_002,
    kind: "basic",
    talk: "family",
    members: ["david", "lars"],
    count: 64,
    ago: 26_000,
    isArchived: true,
    picture: "cake",
  },
];
