import { describe, expect, it } from "vitest";
import { pastePicture } from "../support/pastePicture.ts";
import { restingBox } from "../support/restingBox.ts";
import { Others } from "../telegram/Others.ts";
import { describeOutcomes } from "./describeOutcomes.ts";

const desktop = { width: 1280, height: 800 };
const phone = { width: 360, height: 800 };

/** Runs in the page: how much of a message somebody sees. */
function shownPart(bubble: Element): "nothing" | "part" | "all" {
  const view = bubble.closest("section")!.getBoundingClientRect();
  const { top, bottom } = bubble.getBoundingClientRect();
  if (bottom <= view.top || top >= view.bottom) return "nothing";
  return top > view.top - 1 && bottom < view.bottom + 1 ? "all" : "part";
}

describeOutcomes("the reader's place", ({ ana, ben, group, write }) => {
  const { user } = ben;
  const others = new Others(ana.account);
  const story = (day: number) =>
    `Day ${day}: ${"we walked on through the hills, 山を越えて 🏔️. ".repeat((day * 7) % 9)}`;
  const told = Array.from({ length: 160 }, (_, day) => write(group, story(day + 1)));
  // For checklists.
  ben.account.people.get(ben.account.me)!.isPremium = true;

  const button = (name: string | RegExp) => user.page.getByRole("button", { name, exact: true }).last();
  const textbox = (name: string) => user.page.getByRole("textbox", { name, exact: true }).last();
  const toNewest = () => button(/^(Go to the newest messages|\d+ new messages?)$/);
  /** What isn't drawn tells nothing. */
  const shown = (text: string) => user.bubble(text).evaluate(shownPart, undefined, { timeout: 1000 });
  const sees = (text: string) => expect.poll(() => shown(text), { timeout: 15_000 }).toBe("all");
  const goBack = async () => {
    if (await button("Back").isVisible()) await button("Back").click();
  };
  const readOldOnes = async () => {
    await user.scroll(-4000);
    await toNewest().waitFor();
  };

  it("is the first unread message when a chat is opened", async () => {
    await user.open("Picnic");
    await user.page.getByText("New messages below").waitFor();
    await sees("Day 1:");
  });

  const fromPanel = async (name: string) => {
    await button("More").click();
    await button(name).click();
  };
  const sends: Record<string, (text: string) => Promise<unknown>> = {
    text: (text) => user.send(text),
    "long post": async (text) => {
      await fromPanel("Rich text");
      const field = user.page.locator("[data-modal]").getByRole("textbox").last();
      await field.fill(`${text}\n${"We met at the bridge. ".repeat(20)}`);
      await button("Send").click();
    },
    checklist: async (text) => {
      await fromPanel("Checklist");
      await textbox("Checklist title").fill(text);
      await textbox("Task 1").fill("Soup, bread and cheese");
      await button("Send").click();
    },
    poll: async (text) => {
      await fromPanel("Poll");
      await textbox("Enter a question").fill(text);
      await textbox("Option 1").fill("Saturday");
      await textbox("Option 2").fill("Sunday");
      await button("Send").click();
    },
    "photo with a caption": async (text) => {
      await user.field.focus();
      await user.page.evaluate(pastePicture);
      await user.page.locator("[data-modal] textarea").fill(text);
      await button(/^Send/).click();
    },
  };
  describe.each([
    ["desktop", desktop],
    ["phone", phone],
  ])("on a %s", (where, screen) => {
    it.each(Object.keys(sends))("is at the %s that they have just sent", async (what) => {
      await user.page.setViewportSize(screen);
      // The window's new layout begins where the reader was.
      await button("Back").waitFor({ state: where === "phone" ? "visible" : "hidden" });
      await readOldOnes();
      const text = `A ${what} from my ${where}`;
      await sends[what]!(text);
      await sees(text);
    });
  });

  it("is at the voice message that they have just sent", async () => {
    await readOldOnes();
    await button("Voice").click();
    const { x, y } = await restingBox(button("Hold to talk"));
    await user.page.mouse.move(x + 20, y + 20);
    await user.page.mouse.down();
    await user.page.locator("[data-recording]", { hasText: "0:01" }).waitFor();
    await user.page.mouse.up();
    await expect.poll(() => user.bubbles.last().getAttribute("aria-label")).toMatch(/^Me,.*[Vv]oice/);
    await expect.poll(() => user.bubbles.last().evaluate(shownPart)).toBe("all");
  });

  it("stays while others write, react and edit, and is there again after another chat", async () => {
    await readOldOnes();
    await user.page.waitForTimeout(1000);
    const read = await user.bubbles.evaluateAll((all) => {
      const { top } = all[0]!.closest("section")!.getBoundingClientRect();
      const first = all.find((one) => one.getBoundingClientRect().top > top + 60)!;
      return Number(/Day (\d+):/.exec(first.textContent!)![1]);
    });
    const text = `Day ${read}:`;
    const place = async () => (await user.bubble(text).boundingBox())!.y;
    const before = await place();
    others.react(group, told[read - 2]!, ana.account.me, "👍");
    others.edit(group, told[read - 3]!, `Day ${read - 2}: ${"and much more happened. ".repeat(20)}`);
    for (let count = 1; count <= 5; count++) write(group, `News ${count}`);
    await button(/^\d+ new messages$/).waitFor();
    await user.page.waitForTimeout(500);
    expect(Math.abs((await place()) - before)).toBeLessThan(1);

    await goBack();
    await user.open("Ana Lima");
    await goBack();
    await user.open("Picnic");
    await sees(text);
    expect(Math.abs((await place()) - before)).toBeLessThan(2);

    await user.page.setViewportSize({ width: 800, height: 500 });
    await sees(text);
    await user.page.setViewportSize(desktop);
    await sees(text);
  });

  it("is at the newest message after a tap on the button", async () => {
    await toNewest().click();
    await sees("News 5");
  });

  it("isn't lost by whoever copies words from several messages", async () => {
    const edge = async (text: string, isEnd: boolean) => {
      const box = (await user.bubble(text).getByText(text).first().boundingBox())!;
      return [box.x + (isEnd ? box.width - 1 : 1), box.y + box.height / 2] as const;
    };
    const { mouse, keyboard } = user.page;
    await mouse.move(...(await edge("News 2", false)));
    await mouse.down();
    await mouse.move(...(await edge("News 4", true)), { steps: 5 });
    await mouse.up();
    await keyboard.press("Control+c");
    await user.field.focus();
    await keyboard.press("Control+v");
    await expect
      .poll(() => user.field.innerText())
      .toMatch(/^\s*News 2\s+(.*\s+)?News 3\s+(.*\s+)?News 4\s*$/);
    await sees("News 5");
    await user.field.fill("");
  });

  it("is where a quote, a link, a pinned message or a search leads, and the end again after it", async () => {
    // Whoever hasn't read yet what came before stays there.
    await expect.poll(() => user.row("Picnic").getAttribute("aria-label")).not.toContain("unread");
    write(group, "Do you remember this one?", { replyTo: told[19]!.id });
    others.pin(group, told[79]!, ana.account.me);
    write(group, `It was here: https://t.me/c/${group.id}/${told[49]!.id}`);
    await sees("It was here");
    const quote = user.bubble("Do you remember").getByRole("button", { name: /Day 20/ });
    await quote.click();
    await sees("Day 20:");
    await toNewest().click();
    await sees("It was here");
    await user.page.getByRole("region", { name: "Pinned" }).getByText("Day 80:").click();
    await sees("Day 80:");
    await toNewest().click();
    await sees("It was here");
    await user.bubble("It was here").getByText("t.me/c/").click();
    await sees("Day 50:");
    await button("Back").click();
    await sees("It was here");
    await user.find("Day 110:", "Picnic");
    await sees("Day 110:");
  });
});
