/*
 * Tests the text controller of the composer through its public methods: typing, formatting, custom
 * emoji, and undo and redo. Most tests write text and bold ranges as a sketch with brackets, which
 * `controllerWith` loads and `sketchOf` reads back, so a whole state is compared as one string.
 * Where other entities matter, the result of `toFormatted` is compared instead.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { endOf } from "./ComposerEntity.ts";
import { EmojiTextEditingController } from "./EmojiTextEditingController.ts";

const bold = { "@type": "textEntityTypeBold" } as const;
const link = { "@type": "textEntityTypeTextUrl", url: "https://example.org" } as const;
const emoji = (id: bigint) => ({ "@type": "textEntityTypeCustomEmoji", custom_emoji_id: id }) as const;
const marked = (offset: number, length: number, type: object) => ({
  "@type": "textEntity" as const,
  offset,
  length,
  type: type as typeof bold,
});

/** "hello [world]": the brackets are where bold begins and ends. */
function controllerWith(sketch: string): EmojiTextEditingController {
  const controller = new EmojiTextEditingController();
  const entities = [];
  let text = "";
  // Parts with an odd index lie inside brackets: "hello [world]" gives "hello ", "world" and "". A
  // sketch that begins with a bracket gives an empty first part, so the count still holds.
  for (const [index, part] of sketch.split(/[[\]]/).entries()) {
    if (index % 2 === 1) entities.push(marked(text.length, part.length, bold));
    text += part;
  }
  controller.load({ text, entities });
  return controller;
}

/**
 * Draws every entity as brackets whatever its type, so it suits only texts whose sole formatting
 * is bold.
 */
function sketchOf({ text, entities }: EmojiTextEditingController): string {
  const marks = entities.flatMap((one) => [
    [one.offset, "["],
    [endOf(one), "]"],
  ]) as [number, string][];
  // Works from the back, so a bracket put in doesn't move the places still to come: for "hello
  // world" the one at 11 goes in before the one at 6.
  return marks
    .sort(([a], [b]) => b - a)
    .reduce((sketch, [at, mark]) => sketch.slice(0, at) + mark + sketch.slice(at), text);
}

/** Selects and types, as the field does. */
function type(controller: EmojiTextEditingController, start: number, end: number, typed: string): void {
  controller.value = { text: controller.text, start, end };
  controller.type(typed);
}

afterEach(() => {
  vi.useRealTimers();
});

// Positions count code units of the text without brackets, so 😀 after "x" reaches from 1 to 3. Two
// rows can't be solved by comparing the old and new text alone: "ab" becomes "aab" wherever the
// new "a" went in, and 😀 and 😁 share their first code unit.
it.each([
  ["at the end of a range", "hello [world]", 11, 11, "!", "hello [world]!"],
  ["inside a range", "hello [world]", 9, 9, "X", "hello [worXld]"],
  ["before a range", "hello [world]", 6, 6, "X", "hello X[world]"],
  ["before a range, the letter that it begins with", "[ab]", 0, 0, "a", "a[ab]"],
  ["over its beginning", "hello [world]", 6, 9, "", "hello [ld]"],
  ["over all of it", "hello [world]", 6, 11, "a", "hello a"],
  ["over one of its edges", "hello [world]", 3, 8, "Z", "helZ[rld]"],
  ["an emoji that begins like the one it replaces", "x[😀]", 1, 3, "😁", "x😁"],
  ["a skin tone behind an emoji", "x[👍]", 3, 3, "🏽", "x[👍🏽]"],
  ["line ends of another system", "[ab]", 1, 1, "\r\n", "[a\nb]"],
])("formatting after typing %s", (_what, before, start, end, typed, after) => {
  const controller = controllerWith(before);
  type(controller, start, end, typed);
  expect(sketchOf(controller)).toBe(after);
});

it("inserted text has its own formatting alone", () => {
  const controller = controllerWith("a[bold]b");
  controller.value = { text: controller.text, start: 3, end: 3 };
  controller.insertFormattedText("🙂");
  expect(sketchOf(controller)).toBe("a[bo]🙂[ld]b");
  // The emoji takes two units, so 5 is just behind it, where "ld" begins. The bold "!!" touches
  // that range and becomes one with it.
  controller.value = { text: controller.text, start: 5, end: 5 };
  controller.insertFormattedText("!!", "textEntityTypeBold");
  expect(sketchOf(controller)).toBe("a[bo]🙂[!!ld]b");
});

it("what is typed over a placeholder has its formatting, until the line or the caret is another", () => {
  const controller = controllerWith("a ");
  // Types without setting the selection first, unlike `type`, because a caret placed elsewhere
  // ends the formatting that the placeholder left.
  const typeOn = (letters: string) => {
    for (const letter of letters) controller.type(letter);
  };
  controller.insertPlaceholder("Bold", "textEntityTypeBold");
  expect(sketchOf(controller)).toBe("a [Bold]");
  typeOn("xy");
  expect(controller.selectionHasFormat("textEntityTypeBold")).toBe(true);
  // With no selection this switches off what the placeholder had switched on, so "z" stays plain.
  controller.toggleFormat("textEntityTypeBold");
  typeOn("z");
  expect(sketchOf(controller)).toBe("a [xy]z");
  controller.insertPlaceholder("Bold", "textEntityTypeBold");
  typeOn("b\nc");
  expect(sketchOf(controller)).toBe("a [xy]z[b]\nc");
  controller.insertPlaceholder("Bold", "textEntityTypeBold");
  typeOn("d");
  // Moves the caret to the start, so the "e" doesn't take over the bold that "d" was typed with.
  type(controller, 0, 0, "e");
  expect(sketchOf(controller)).toBe("ea [xy]z[b]\nc[d]");
});

it("switches formatting for the whole selection, and without one nothing", () => {
  const controller = controllerWith("one [two] three");
  const select = (start: number, end: number) => {
    controller.value = { text: controller.text, start, end };
  };
  // Selects "wo th", of which only "wo" is bold. A mixed selection counts as not bold, so the
  // first switch fills it and the second clears all of it, leaving the "t" at 4 that was never
  // selected.
  select(5, 10);
  expect(controller.selectionHasFormat("textEntityTypeBold")).toBe(false);
  controller.toggleFormat("textEntityTypeBold");
  expect(sketchOf(controller)).toBe("one [two th]ree");
  expect(controller.selectionHasFormat("textEntityTypeBold")).toBe(true);
  controller.toggleFormat("textEntityTypeBold");
  expect(sketchOf(controller)).toBe("one [t]wo three");
  select(4, 4);
  controller.toggleFormat("textEntityTypeBold");
  expect(sketchOf(controller)).toBe("one [t]wo three");
  expect(controller.selectionHasFormat("textEntityTypeBold")).toBe(false);
});

describe("custom emoji", () => {
  it("are sent as ordinary emoji with an entity each, before the formatting that moved along", () => {
    const controller = controllerWith("hi [you]");
    controller.value = { text: controller.text, start: 0, end: 0 };
    controller.insertCustomEmoji(5n, "👍🏽");
    controller.insertCustomEmoji(5n, "👍🏽");
    controller.insertCustomEmoji(6n, "");
    // Three private characters and the six of "hi you".
    expect(controller.text).toHaveLength(9);
    // The offsets count what is sent, not what the controller holds: 👍🏽 has four units and 🙂 two,
    // so the emoji begin at 0, 4 and 8, and "you" at 10 + 3 = 13. The empty fallback was replaced
    // by 🙂.
    expect(controller.toFormatted()).toEqual({
      text: "👍🏽👍🏽🙂hi you",
      entities: [
        marked(0, 4, emoji(5n)),
        marked(4, 4, emoji(5n)),
        marked(8, 2, emoji(6n)),
        marked(13, 3, bold),
      ],
    });
  });

  it("don't take over characters that are in the text already", () => {
    // This is the first character that would be given out. Were it used again, the one from the
    // text would be sent as the emoji too.
    const controller = controllerWith("\ue000");
    controller.insertCustomEmoji(5n, "🙂");
    expect(controller.toFormatted().text).toBe("\ue000🙂");
  });

  it("become ordinary ones when the private characters run out", () => {
    const controller = new EmojiTextEditingController();
    // From 0xe000 to 0xf8ff there are 6400 characters, so the last emoji finds none left and goes
    // in as plain text without an entity.
    for (let id = 1n; id <= 6401n; id++) controller.insertCustomEmoji(id, "🙂");
    const { text, entities } = controller.toFormatted();
    expect(text).toBe("🙂".repeat(6401));
    expect(entities).toHaveLength(6400);
  });
});

it("a text that was sent keeps everything while it is edited", () => {
  const controller = new EmojiTextEditingController();
  const text = "see\r\nthe 🎈map";
  controller.load({ text, entities: [marked(5, 9, link), marked(9, 2, emoji(7n)), marked(5, 3, bold)] });
  type(controller, 0, 3, "now");
  const { text: result, entities } = controller.toFormatted();
  expect(result).toBe("now\nthe 🎈map");
  // "\r\n" became "\n", so everything behind it moved from 5 to 4 and from 9 to 8; "now" is as
  // long as "see" and moves nothing.
  expect(entities).toEqual([marked(8, 2, emoji(7n)), marked(4, 9, link), marked(4, 3, bold)]);
});

it.each([
  ["a mention", { "@type": "textEntityTypeMentionName", user_id: 7 }],
  ["a marked time", { "@type": "textEntityTypeDateTime", unix_time: 7 }],
] as const)(
  "%s is kept when it is cut and pasted or taken back, and goes with a letter of its words",
  (_, kind) => {
    const controller = new EmojiTextEditingController();
    const mention = marked(3, 4, kind);
    controller.load({ text: "Hi @Ana!", entities: [mention] });
    controller.value = { text: controller.text, start: 3, end: 7 };
    const cut = controller.selectedText();
    controller.type("");
    expect(controller.toFormatted()).toEqual({ text: "Hi !", entities: [] });
    controller.insertComposed(cut);
    expect(controller.toFormatted()).toEqual({ text: "Hi @Ana!", entities: [mention] });
    type(controller, 6, 7, "");
    expect(controller.toFormatted()).toEqual({ text: "Hi @An!", entities: [] });
    controller.undo();
    expect(controller.toFormatted().entities).toEqual([mention]);
  },
);

it("takes back quick typing, a composition and each other change as one step", () => {
  // Time now moves only when told to: the letters of one call have no time between them, and the
  // 600 ms after "ab" exceed the pause of 500 that ends a step.
  vi.useFakeTimers();
  const controller = controllerWith("[x]");
  const typeAtEnd = (letters: string) => {
    for (const letter of letters) type(controller, controller.text.length, controller.text.length, letter);
  };
  typeAtEnd("ab");
  vi.advanceTimersByTime(600);
  typeAtEnd("cd");
  controller.isComposing = true;
  // The 900 ms between these don't split them, because a composition is one step however long it
  // takes.
  for (const text of ["xabcdに", "xabcdにほ", "xabcd日本"]) {
    vi.advanceTimersByTime(900);
    controller.value = { text, start: text.length, end: text.length };
  }
  controller.isComposing = false;
  controller.value = { text: controller.text, start: 0, end: 3 };
  controller.toggleFormat("textEntityTypeBold");
  const seen: string[] = [];
  for (let step = 0; step < 4; step++) {
    controller.undo();
    seen.push(sketchOf(controller));
  }
  // The steps from last to first: the formatting, the composition, "cd", then "ab".
  expect(seen).toEqual(["[x]abcd日本", "[x]abcd", "[x]ab", "[x]"]);
  for (let step = 0; step < 4; step++) controller.redo();
  expect(sketchOf(controller)).toBe("[xab]cd日本");
});

it("takes back what was typed, but not the text that was there before", () => {
  const controller = new EmojiTextEditingController();
  controller.load({ text: "draft", entities: [] });
  type(controller, 5, 5, "!");
  // One more undo than needed would already show a fault: loading is no step, so the second and
  // third find nothing and change nothing.
  for (let step = 0; step < 3; step++) controller.undo();
  expect(controller.text).toBe("draft");
});

it("takes back a deletion without the typing before it", () => {
  const controller = controllerWith("");
  for (const [at, letter] of [..."one two"].entries()) type(controller, at, at, letter);
  // Another kind of edit begins a new step even without a pause, while the two deletions join, so
  // a single undo restores both "two" and the space.
  type(controller, 4, 7, "");
  type(controller, 3, 4, "");
  controller.undo();
  expect(controller.text).toBe("one two");
});
