import type { Locator } from "playwright-core";
import { beforeEach, expect, it } from "vitest";
import { pasteTexts } from "../support/pasteTexts.ts";
import { newPhoto } from "../telegram/methods/files.ts";
import { addStickerSet } from "../telegram/methods/stickers.ts";
import type { Written } from "../telegram/scheme/Tl.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { markedText } from "./markedText.ts";
import { marksOf } from "./marksOf.ts";
import { seenLines } from "./seenLines.ts";

const fruit = `Apples:
| Kind | Count | Remark |
|---|:---:|---|
| **Boskoop** | 3 | sour \\| good |
| Elstar | 12 | |

Pears, **soon**:

| Kind | 数量 |
| --- | --- |
| 鸭梨 | 7 |

That’s all`;

/** As one reads it: a table's cells have tabs between them. */
const fruitRead = [
  "Apples:",
  "Kind\tCount\tRemark",
  "Boskoop\t3\tsour | good",
  "Elstar\t12",
  "Pears, soon:",
  "Kind\t数量",
  "鸭梨\t7",
  "That’s all",
];

const redSquare = Buffer.from("UklGRhwAAABXRUJQVlA4TA8AAAAvY8AYAAcQ/Y/+ByKi/wEA", "base64");

/** What is in the middle of each picture of a message. */
const colorsIn = async (bubble: Locator): Promise<string[]> => {
  await bubble.locator("img").first().waitFor();
  return bubble.locator("img").evaluateAll((pictures) =>
    Promise.all(
      (pictures as HTMLImageElement[]).map(async (picture) => {
        await picture.decode();
        const context = new OffscreenCanvas(1, 1).getContext("2d")!;
        context.drawImage(picture, 0, 0, 1, 1);
        return context.getImageData(0, 0, 1, 1).data.slice(0, 3).join(" ");
      }),
    ),
  );
};

const plain = (text: string): Written<"RichText"> => ({ _: "textPlain", text });
const paragraph = (text: string): Written<"PageBlock"> => ({ _: "pageBlockParagraph", text: plain(text) });
const row = (isHeader: boolean, ...cells: string[]): Written<"PageTableRow"> => ({
  _: "pageTableRow",
  cells: cells.map((text) => ({ _: "pageTableCell", header: isHeader, text: plain(text) })),
});

describeOutcomes("texts", ({ ana, ben, chat, write }) => {
  const address = "https://example.org/bread";
  const webpage: Written<"WebPage"> = {
    _: "webPage",
    id: 77n,
    url: address,
    display_url: "example.org/bread",
    hash: 0,
    type: "article",
    site_name: "Bakers’ Weekly",
    title: "Bread, slowly",
    description: "Rye & water",
  };

  beforeEach(async () => {
    // Whoever hasn't read yet what came before stays there.
    if ((await ben.user.bubbles.count()) > 0) return ben.user.pressInMessages("End");
    for (const { user } of [ana, ben])
      await user.page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await ana.user.open("Ben Bauer");
    await ben.user.open("Ana Lima");
  });

  /** What the two have before them of the newest message with these words. */
  const bothSee = async (words: string, see: (bubble: Locator) => Promise<string[]>): Promise<string[]> => {
    const [own, other] = [ana, ben].map(({ user }) => user.bubble(words));
    await Promise.all([own!.waitFor(), other!.waitFor()]);
    const seen = await see(other!);
    expect(await see(own!)).toEqual(seen);
    return seen;
  };
  /** What somebody gets who copies a whole message. */
  const copied = ({ user }: typeof ana) => user.page.evaluate(() => navigator.clipboard.readText());
  const copy = async (one: typeof ana, words: string) => {
    await one.user.choose(words, "Copy");
    return copied(one);
  };

  it("have their tables where they were written, and can be copied and edited whole", async () => {
    await ana.user.send(fruit);
    expect(await bothSee("That’s all", seenLines)).toEqual(fruitRead);
    expect(await ben.user.row("Ana Lima").innerText()).toContain("Apples: Kind Count Remark Boskoop 3");
    expect(await copy(ben, "That’s all")).toBe(fruit);
    // Sent on, it is a table again.
    await ben.user.field.press("Control+v");
    await ben.user.field.press("Enter");
    await expect.poll(() => chat.newest!.from).toBe(ben.account.me);
    expect(await bothSee("That’s all", seenLines)).toEqual(fruitRead);
    await ana.user.bubbles.nth(1).getByText("That’s all").click({ button: "right" });
    await ana.user.page.getByRole("menuitem", { name: "Edit" }).click();
    await ana.user.field.press("Control+End");
    await ana.user.page.keyboard.type(" for now");
    await ana.user.field.press("Enter");
    expect(await bothSee("for now", seenLines)).toEqual([...fruitRead.slice(0, -1), "That’s all for now"]);
    expect(chat.messages.some(({ text }) => text === `${fruit} for now`)).toBe(true);
  });

  it("of long posts have their formulas, tables and headings in order", async () => {
    const rows = [row(true, "r", "A"), row(false, "1", "3.14"), row(false, "2", "12.57")];
    const blocks: Written<"PageBlock">[] = [
      { _: "pageBlockHeading1", text: plain("Circles") },
      paragraph("Their area is"),
      { _: "pageBlockMath", source: "A = \\pi r^2" },
      paragraph("and these are some:"),
      { _: "pageBlockTable", title: plain(""), rows },
      paragraph("Now you know"),
    ];
    write(chat, "", { post: { _: "richMessage", blocks, photos: [], documents: [] } });
    const lines = ["Circles", "Their area is", "A = \\pi r^2", "and these are some:"];
    const table = ["r\tA", "1\t3.14", "2\t12.57"];
    expect(await bothSee("Now you know", seenLines)).toEqual([...lines, ...table, "Now you know"]);
    expect(await bothSee("Now you know", marksOf)).toEqual(["bold: Circles", "bold: r", "bold: A"]);
    expect(await copy(ben, "Now you know")).toBe(
      ["Circles", ...lines.slice(1), table.join("\n"), "Now you know"].join("\n\n"),
    );
  });

  it("look as they were marked", async () => {
    write(
      chat,
      ...markedText(
        "A ",
        ["bold", { _: "messageEntityBold" }],
        ", ",
        ["leaning", { _: "messageEntityItalic" }],
        " and ",
        [
          "quite 😀 motley",
          { _: "messageEntityBold" },
          { _: "messageEntityItalic" },
          { _: "messageEntityStrike" },
        ],
        " text with ",
        ["rules", { _: "messageEntityUnderline" }],
        ", ",
        ["code()", { _: "messageEntityCode" }],
        ", ",
        ["the butler", { _: "messageEntitySpoiler" }],
        ", ",
        ["a recipe", { _: "messageEntityTextUrl", url: address }],
        "\n",
        ["if (rain)\n  stay();", { _: "messageEntityPre", language: "js" }],
        "\n",
        ["To be or\nnot to be", { _: "messageEntityBlockquote" }],
        "\nsaid he",
      ),
    );
    expect(await bothSee("said he", marksOf)).toEqual([
      "bold: bold",
      "italic: leaning",
      "bold italic struck: quite 😀 motley",
      "under: rules",
      "code: code()",
      "covered: the butler",
      "link: a recipe",
      "bold: js",
      "code: if (rain)\n  stay();",
      "quote: To be or\nnot to be",
    ]);
    const browser = ben.user.page.context();
    await browser.route(address, (request) => request.fulfill({ body: "Bread" }));
    const opened = browser.waitForEvent("page");
    await ben.user.bubble("said he").getByRole("link", { name: "a recipe" }).click();
    const site = await opened;
    await site.waitForURL(address);
    await site.close();
  });

  it("keep what they had when a word is added", async () => {
    await ana.user.choose("said he", "Edit");
    await ana.user.field.press("Control+End");
    await ana.user.page.keyboard.type(", twice");
    await ana.user.field.press("Enter");
    await ben.user.bubble("said he, twice").waitFor();
    const marks = await bothSee("said he, twice", marksOf);
    expect(marks).toHaveLength(10);
    expect(marks).toContain("bold italic struck: quite 😀 motley");
  });

  it("show the emoji and pictures that stand in them, times as the reader's clock has them, and open", async () => {
    const fruit = { title: "Fruit", name: "fruit", isEmoji: true };
    const [id] = addStickerSet(ana.account, fruit, [{ emoji: "🍒", bytes: redSquare, type: "image/webp" }]);
    const date = Date.parse("2031-05-06T12:30:00Z") / 1000;
    write(
      chat,
      ...markedText(
        "A cherry ",
        ["🍒", { _: "messageEntityCustomEmoji", document_id: id! }],
        " for ",
        ["Ben", { _: "messageEntityMentionName", user_id: ben.account.me }],
        " on ",
        ["my birthday", { _: "messageEntityFormattedDate", date, long_date: true }],
        "\n",
        ["one\ntwo\nthree\nfour\nfive", { _: "messageEntityBlockquote", collapsed: true }],
      ),
    );
    expect(await bothSee("A cherry", colorsIn)).toEqual(["255 0 0"]);
    const cherry = ben.user.bubble("A cherry");
    expect((await seenLines(cherry))[0]).toMatch(/for Ben on May 6, 2031$/);
    const heightOf = async () => (await cherry.boundingBox())!.height;
    const folded = await heightOf();
    await cherry.getByRole("button", { name: "Expand quote" }).click();
    await cherry.getByRole("button", { name: "Collapse" }).waitFor();
    expect(await heightOf()).toBeGreaterThan(folded + 20);

    const photo = newPhoto(ana.account, redSquare);
    const caption = { _: "pageCaption", text: plain("in June"), credit: { _: "textEmpty" } } as const;
    const blocks: Written<"PageBlock">[] = [
      paragraph("The barn"),
      { _: "pageBlockPhoto", photo_id: photo.id, caption },
      paragraph("It burns"),
    ];
    write(chat, "", { post: { _: "richMessage", blocks, photos: [photo], documents: [] } });
    expect(await bothSee("It burns", colorsIn)).toEqual(["255 0 0"]);
    expect(await bothSee("It burns", seenLines)).toEqual(["The barn", "in June", "It burns"]);
  });

  it("typed with the signs of markdown are formatted, and those that mean themselves stay", async () => {
    const signs = "2*3*4 = 24, snake_case_name, __init__, 5* hotel";
    await ana.user.send(`${signs}: **fat** and _slanted_ and \`x = 1\``);
    expect(await bothSee("snake_case", seenLines)).toEqual([`${signs}: fat and slanted and x = 1`]);
    expect(await bothSee("snake_case", marksOf)).toEqual(["bold: fat", "italic: slanted", "code: x = 1"]);
    await ana.user.send("```python\nprint(1)\n```");
    expect(await bothSee("print(1)", marksOf)).toEqual(["bold: python", "code: print(1)\n"]);
  });

  it("run from right to left line by line", async () => {
    await ana.user.send("ניפגש ביום שלישי\nSee you (there)\n明天下午三点见！");
    // By place, the first word of a line from right to left is the last one.
    expect(await bothSee("See you", seenLines)).toEqual([
      "שלישי ביום ניפגש",
      "See you (there)",
      "明天下午三点见！",
    ]);
  });

  it("pasted from a web page look as there, and those of a spreadsheet can be read", async () => {
    await ana.user.field.click();
    await ana.user.page.evaluate(pasteTexts, {
      "text/plain": "Bread\n\nA good loaf needs time. Read more.\n\nFlour\nWater\n",
      "text/html": `<meta charset="utf-8"><h2>Bread</h2><p>A <b>good</b> loaf needs <i>time</i>. <a href="${address}">Read more</a>.</p><ul><li>Flour</li><li>Water</li></ul>`,
    });
    await ana.user.field.press("Enter");
    const lines = ["Bread", "A good loaf needs time. Read more.", "• Flour", "• Water"];
    expect((await bothSee("A good loaf", seenLines)).slice(0, 4)).toEqual(lines);
    expect(await bothSee("A good loaf", marksOf)).toEqual(
      expect.arrayContaining(["bold: Bread", "bold: good", "italic: time", "link: Read more"]),
    );
    await ana.user.page.evaluate(pasteTexts, {
      "text/plain": "Item\tPrice\nTea, green\t2.50\n",
      "text/html":
        "<table><tr><td>Item</td><td>Price</td></tr><tr><td>Tea, green</td><td align=right>2.50</td></tr></table>",
    });
    await ana.user.field.press("Enter");
    expect(await bothSee("Tea, green", seenLines)).toEqual(["Item Price", "Tea, green 2.50"]);
  });

  it("are quoted in part, and tell what is behind their links", async () => {
    write(chat, `Read ${address}, it says "wait"`, { media: { _: "messageMediaWebPage", webpage } });
    const card = ["Bakers’ Weekly", "Bread, slowly", "Rye & water", "example.org/bread"];
    expect((await bothSee("it says", seenLines)).slice(1)).toEqual(card);
    write(chat, "How long?", {
      replyTo: chat.newest!.id,
      answered: { quote: true, quote_text: 'it says "wait"' },
    });
    for (const { user } of [ana, ben])
      await user
        .bubble("How long?")
        .getByRole("button")
        .getByText('it says "wait"', { exact: true })
        .waitFor();
  });

  // The last one: whoever reads so long a post doesn't follow what comes below it.
  it("are there to their end, however long a post is", async () => {
    const blocks = Array.from({ length: 80 }, (_, index) => paragraph(`Paragraph ${index + 1}`));
    write(chat, "", { post: { _: "richMessage", blocks, photos: [], documents: [] } });
    await ben.user.row("Ana Lima").getByText("Paragraph 1").waitFor();
    await ben.user.pressInMessages("End");
    const post = ben.user.bubble("Paragraph 50");
    await post.getByRole("button", { name: "Expand" }).click();
    await post.getByText("Paragraph 80").waitFor();
    expect(await seenLines(post)).toHaveLength(80);
    expect(await post.getByRole("button", { name: "Expand" }).count()).toBe(0);
    ben.account.rules.push({ method: "messages.getRichMessage", waitMs: 8000 });
    await ben.user.choose("Paragraph 50", "Copy");
    await expect.poll(() => copied(ben), { timeout: 20_000 }).toMatch(/Paragraph 80$/);
  });
});
