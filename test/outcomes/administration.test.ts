import { expect, it } from "vitest";
import type { Somebody } from "../telegram/program/Somebody.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { chooseFlag, coloursOf } from "./flag.ts";

const description = "Recipes, every day.\nQuestions: @anabakes\nمرحبا — 你好 👩🏽‍🍳";

describeOutcomes("groups and channels", ({ ana, ben }) => {
  const button = ({ page }: Somebody, name: string | RegExp) => page.getByRole("button", { name }).last();

  const begin = async (kind: "group" | "channel") => {
    await button(ana.user, "Add friend/group").click();
    await ana.user.page.getByRole("menuitem", { name: `Create ${kind}` }).click();
  };

  it("come to others with picture, description and address", async () => {
    const { page } = ana.user;
    await begin("channel");
    await chooseFlag(page, button(ana.user, "Profile photo"));
    await page.getByRole("textbox", { name: "Channel name" }).fill("Café, 中文 أخبار");
    await page.getByRole("textbox", { name: "Description" }).fill(description);
    await button(ana.user, "Done").click();
    await page.getByRole("radio", { name: "Public Channel" }).click();
    await page.getByRole("textbox", { name: "username" }).fill("cafe_recipes");
    await page.getByText("This username is available.").waitFor();
    await button(ana.user, "Done").click();
    await page.getByRole("listbox", { name: "Add subscribers" }).getByRole("option").click();
    await button(ana.user, /^Done \(/).click();

    await ben.user.open("Café, 中文 أخبار");
    expect(await coloursOf(ben.user.row("Café").locator("img"))).toEqual(["red", "green", "blue"]);
    await button(ben.user, "Chat Info").click();
    await ben.user.page.getByText("@cafe_recipes").waitFor();
    const told = ben.user.page.getByText("Recipes, every day.");
    expect(await told.innerText()).toBe(description);
  });

  it("let their members send only what they may, and tell who changed what", async () => {
    const { page } = ana.user;
    await begin("group");
    await page.getByRole("listbox", { name: "Start group chat" }).getByRole("option").click();
    await button(ana.user, /^Done \(/).click();
    await page.getByRole("textbox", { name: "Group name" }).fill("Choir, Tuesdays");
    await button(ana.user, "Done").click();
    await ben.user.open("Choir, Tuesdays");
    await button(ben.user, "Camera").waitFor();

    await button(ana.user, "Chat Info").click();
    await button(ana.user, "Manage group").click();
    await page.getByRole("switch", { name: "Send photos" }).click();
    await button(ana.user, /^Group name/).click();
    await page.getByRole("textbox").last().fill("Choir, Wednesdays 🎶");
    await page.getByRole("textbox").last().press("Enter");
    const conversation = ben.user.page.getByRole("main", { name: "Choir, Wednesdays 🎶" });
    await conversation.getByRole("heading", { name: "Choir, Wednesdays 🎶" }).waitFor();
    await button(ben.user, "Camera").waitFor({ state: "detached" });
    await ben.user.send("See you then");
    await ben.user.seeSent("See you then");

    await button(ana.user, "Group Management Log").click();
    const events = page.getByRole("list", { name: "Group Management Log" }).getByRole("paragraph");
    await events.first().waitFor();
    expect(await events.allTextContents()).toEqual([
      "Ana Lima changed the name to “Choir, Wednesdays 🎶”",
      "Ana Lima changed the members’ permissions",
      "Ana Lima added Ben Bauer",
    ]);
  });
});
