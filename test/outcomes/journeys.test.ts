/*
 * Builds random formatted texts from seeds, sends them through the program by copying, cutting,
 * reloading, selecting or editing, and compares what comes out with what went in. formattedText
 * makes the text and its entities, one entry of ways turns the received message into a newly sent
 * one, and seen writes both messages in one notation, so that a difference shows as two unlike
 * strings. Each seed decides its text and its way, so a failure can be repeated from the seed
 * alone. All seeds run in one page and one chat, one after another.
 */
import { expect, it } from "vitest";
import { pick, whole } from "../../simulator/core/random.ts";
import { describeProgram } from "../telegram/program/describeProgram.ts";
import type { Written } from "../telegram/scheme/Tl.ts";
import type { ServerMessage } from "../telegram/world/ServerMessage.ts";

/** `ZELK_JOURNEYS=7:300 npx vitest run test/outcomes/journeys` sends 300 texts on their way, the first with the seed 7. */
const [firstSeed = 1, count = 5] = (process.env.ZELK_JOURNEYS ?? "").split(":").filter(Boolean).map(Number);

type Entity = Written<"MessageEntity">;

/**
 * Spreading the string gives fourteen words of one character each, most of them signs that markup
 * could trip over. The others test characters of several code units, writing from right to left,
 * and signs that look like marks but are plain text.
 */
const words = [
  ..."a—.,!*_|~`([<&",
  "word",
  "2*3*4",
  "snake_case",
  "**",
  "😀",
  "👍🏽",
  "🇸🇪",
  "日本語",
  "שלום",
  "Don’t",
  "\\",
  "#",
  "https://example.org/a_b",
];
/**
 * A single space stands here three times, so it is picked more often than the others. The empty
 * gap joins two words without anything between them.
 */
const gaps = [" ", " ", " ", "\n", "\n\n", "  ", ""];

/** Every mark that a writer can give to a part of a text. */
const marks: readonly ((offset: number, length: number) => Entity)[] = [
  (offset, length) => ({ _: "messageEntityBold", offset, length }),
  (offset, length) => ({ _: "messageEntityItalic", offset, length }),
  (offset, length) => ({ _: "messageEntityUnderline", offset, length }),
  (offset, length) => ({ _: "messageEntityStrike", offset, length }),
  (offset, length) => ({ _: "messageEntitySpoiler", offset, length }),
  (offset, length) => ({ _: "messageEntityCode", offset, length }),
  (offset, length) => ({ _: "messageEntityPre", offset, length, language: "ts" }),
  (offset, length) => ({ _: "messageEntityBlockquote", offset, length }),
  (offset, length) => ({ _: "messageEntityTextUrl", offset, length, url: "https://example.org/x?y=1&z=2" }),
];

/**
 * Both kinds exclude every other mark on the same characters, which is why formattedText treats
 * them alike.
 */
const isCode = (mark: Entity["_"]) => mark === "messageEntityCode" || mark === "messageEntityPre";

/** Words that somebody marked here and there; the same seed gives the same ones. */
function formattedText(seed: number): [text: string, { entities: Entity[] }] {
  // The last argument differs from draw to draw (1 to 7 in this function), so that draws with the
  // same seed and index don't depend on each other. Changing one of these numbers gives other
  // texts for the same seeds.
  const parts = Array.from({ length: 3 + whole(9, seed, 0, 1) }, (_, index) => ({
    word: pick(words, seed, index, 2),
    gap: pick(gaps, seed, index, 3),
  }));
  // Where each word begins, counted in UTF-16 units as JavaScript strings and Telegram's entities
  // both count.
  const starts: number[] = [];
  // This beginning is how the ways find the message again. The space after the number sets "Text 1
  // " apart from "Text 12 ".
  let text = `Text ${seed} `;
  for (const { word, gap } of parts) {
    starts.push(text.length);
    text += word + gap;
  }
  // Only the gap after the last word can go here. No mark reaches into it, since marks end with a
  // word, so the offsets stay right.
  text = text.trimEnd();
  const entities: Entity[] = [];
  // The limit is drawn with index 0 on every pass, so it stays the same throughout the loop: one
  // to three attempts, of which some may be dropped.
  for (let index = 0; index < 1 + whole(3, seed, 0, 4); index++) {
    const first = whole(parts.length, seed, index, 5);
    // Keeps the mark within the text: with 5 parts, a first of 3 and a draw of 3, the sum 6
    // becomes 4, the last part.
    const last = Math.min(parts.length - 1, first + whole(4, seed, index, 6));
    // The gaps between the marked words belong to the mark, the one after the last word doesn't.
    const end = starts[last]! + parts[last]!.word.length;
    const entity = pick(marks, seed, index, 7)(starts[first]!, end - starts[first]!);
    // Code has no other marks, nor has anything two of the same kind.
    const isOverlapping = entities.some(
      ({ _, offset, length }) =>
        offset < end && starts[first]! < offset + length && (_ === entity._ || isCode(_) || isCode(entity._)),
    );
    // The first attempt finds nothing to overlap with, so a text has at least one mark. Marks of
    // different kinds may nest or cross, as long as neither is code.
    if (!isOverlapping) entities.push(entity);
  }
  return [text, { entities }];
}

/** What a writer marks, and Telegram doesn't find by itself. */
const isOwn = ({ _ }: Entity) => marks.some((mark) => mark(0, 0)._ === _);

/**
 * Adds what distinguishes two marks of one kind, so that a lost address or language counts as a
 * difference: a block of code becomes "Pre ts".
 */
function nameOf(entity: Entity): string {
  const more = [entity._.slice("messageEntity".length)];
  if ("url" in entity) more.push(entity.url);
  if ("language" in entity) more.push(entity.language);
  return more.join(" ");
}

/** The text with its marks before each character that has others than the one before it. Those of blanks can't be seen. */
function seen({ text, entities = [] }: Pick<ServerMessage, "text" | "entities">): string {
  // Bold on the first two letters of "ab c" gives "<Bold>ab <>c": the blank keeps the names before
  // it, and the empty brackets show where the mark ends.
  let shown = "";
  let last = "";
  // Goes by whole graphemes, so an emoji with a skin tone or a flag is one step. The index still
  // counts UTF-16 units and can be compared with the offsets.
  for (const { segment, index } of new Intl.Segmenter().segment(text)) {
    const here = entities.filter(
      (one) => isOwn(one) && one.offset <= index && index < one.offset + one.length,
    );
    // Sorting makes the order in which entities are listed irrelevant.
    const names = segment.trim() === "" ? last : here.map(nameOf).sort().join("+");
    shown += names === last ? segment : `<${names}>${segment}`;
    last = names;
  }
  return shown;
}

describeProgram("a formatted text that comes around", ({ mia, others, bob, program, account }) => {
  // Compares by identity, so a new message with the very same text counts as newer.
  const newest = (before: ServerMessage) => expect.poll(() => bob.newest).not.toBe(before);
  const send = () => mia.page.keyboard.press("Enter");
  const paste = async () => {
    await mia.field.click();
    await mia.page.keyboard.press("Control+v");
  };

  /** Ways on which nobody changes anything: the last message is the first one in the end. */
  const ways: Readonly<Record<string, (text: string) => Promise<unknown>>> = {
    "copied and pasted": async (text) => {
      await mia.choose(text, "Copy");
      await paste();
      await send();
    },
    "cut out of the field and put back": async (text) => {
      await mia.choose(text, "Copy");
      await paste();
      await mia.page.keyboard.press("Control+a");
      await mia.page.keyboard.press("Control+x");
      // Only an empty field proves that the cut took everything, and that the second paste brings
      // back all that is sent.
      await expect.poll(async () => (await mia.field.innerText()).trim()).toBe("");
      await paste();
      await send();
    },
    "left half-written": async (text) => {
      await mia.choose(text, "Copy");
      await paste();
      // The reload must wait until the draft is stored. Afterwards nothing is pasted again, so
      // what is sent can only come from the draft.
      await expect.poll(() => program.preferences).toContain(text);
      await mia.page.reload();
      await mia.field.waitFor();
      await mia.field.click();
      await send();
    },
    "selected where it stands": async (text) => {
      // What is covered stays where it is.
      const covers = mia.bubble(text).getByRole("button", { name: "•••" });
      while (await covers.count()) await covers.first().click();
      await mia.bubble(text).evaluate((bubble) => {
        const pieces = [...bubble.querySelectorAll("[dir=auto], pre")];
        const range = document.createRange();
        // The range runs from the first piece of text to the last, which leaves out what stands
        // before and after them in the bubble.
        range.setStartBefore(pieces[0]!);
        range.setEndAfter(pieces.at(-1)!);
        getSelection()!.removeAllRanges();
        getSelection()!.addRange(range);
      });
      await mia.page.keyboard.press("Control+c");
      await paste();
      await send();
    },
    "edited and put right again": async (text) => {
      await mia.choose(text, "Copy");
      await paste();
      await send();
      const sent = () => bob.newest!.text.trimEnd();
      // Until then the newest message is still the source, which Bob wrote, and its text would be
      // taken for the sent one.
      await expect.poll(() => bob.newest!.from).toBe(account.me);
      const original = sent();
      await mia.seeSent(text);
      // The first round adds a question mark and the second removes it. Each waits for the
      // server's text, so the second edit starts from the result of the first.
      for (const key of ["?", "Backspace"]) {
        await mia.choose(text, "Edit");
        await mia.page.keyboard.press("Control+End");
        await mia.page.keyboard.press(key);
        await send();
        await expect.poll(sent).toBe(key === "?" ? `${original}?` : original);
      }
    },
  };

  it("is the same again", { timeout: 60_000 + count * 10_000 }, async () => {
    await mia.open("Bob Bauer");
    const faults: string[] = [];
    for (let seed = firstSeed; seed < firstSeed + count; seed++) {
      const names = Object.keys(ways);
      // Seed 7 with five ways gives 2, "left half-written". Five seeds in a row, as by default, go
      // through every way once.
      const way = names[seed % names.length]!;
      const source = others.say(bob, bob.id, ...formattedText(seed));
      await mia.bubble(`Text ${seed} `).waitFor();
      await ways[way]!(`Text ${seed} `);
      await newest(source);
      // Quotes and code stand on lines of their own, and are copied so from there.
      const hasLines = way !== "selected where it stands";
      // For the selected text all whitespace is removed from both sides, so only characters and
      // marks are compared there.
      const [wanted, got] = [source, bob.newest!]
        .map(seen)
        .map((one) => (hasLines ? one : one.replace(/\s/g, "")));
      // Collects differences instead of stopping, so one run reports every seed that fails, with
      // the setting that repeats it alone.
      if (got !== wanted)
        faults.push(`${way} (ZELK_JOURNEYS=${seed}:1)`, JSON.stringify(wanted), JSON.stringify(got));
    }
    expect(faults.join("\n")).toBe("");
  });
});
