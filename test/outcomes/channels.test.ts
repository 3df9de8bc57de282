/*
 * Ana and Ben use a channel, its discussion group and a forum, which are filled before the
 * programs start. What one of them does is looked up on the other's page or in the chat objects of
 * Ana's account, where sender, topic and kind of media can be read directly. The tests run in
 * order on the same pages: the glaze post of the first is forwarded in the last, and a dialog left
 * open by one is closed by the next.
 */
import { expect, it } from "vitest";
import { Others } from "../telegram/Others.ts";
import { addDiscussion } from "../telegram/world/addDiscussion.ts";
import { addForum } from "../telegram/world/addForum.ts";
import { mediaKind } from "../telegram/world/mediaKind.ts";
import { longAgo } from "../telegram/world/time.ts";
import { peerOf } from "../telegram/world/tlPeer.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { movingPng, Painter } from "./Painter.ts";

describeOutcomes("channels and forums", ({ ana, ben }) => {
  const { me } = ana.account;
  const people = [me, ben.account.me];
  const { channel, group: talk } = addDiscussion(ana.account, 801, people);
  const { forum, general, short } = addForum(ana.account, 701, people);
  // This is why the last test expects "General" to be missing from the topics offered to Ben, who
  // is a plain member.
  general.isClosed = true;
  channel.info.username = "daily_kiln";
  const others = new Others(ana.account);
  for (const chat of [channel, forum]) {
    for (const id of people)
      chat.members.set(id, { id, role: id === me ? "owner" : "member", by: me, since: longAgo });
    // A negative id makes the channel itself the sender, while the forum's welcome comes from Ana.
    others.say(chat, chat === channel ? -channel.id : me, "Welcome");
  }

  it("show a post with the first comment below it, in which the channel itself answers", async () => {
    await ana.user.open("Daily");
    await ana.user.send("A new glaze: 蓝色\nhttps://example.org/glaze");
    await ben.user.open("Daily");
    await ben.user.pressInMessages("End");
    await ben.user.choose("A new glaze", "Replies");
    // A locator is looked up anew at each use, so this one also finds Ana's answer later, as long
    // as Ben's dialog stays open.
    const replies = ben.user.page.getByRole("dialog", { name: "Replies" });
    // What Telegram told within the same second may have the comment already.
    await new Promise((resolve) => setTimeout(resolve, 1100));
    await replies.getByRole("textbox").fill("Lovely 💙");
    await replies.getByRole("textbox").press("Enter");
    await ana.user.bubble("A new glaze").getByText("1 comment").waitFor();

    await ana.user.open("Daily talk");
    await ana.user.page.getByRole("button", { name: "Send as Ana Lima" }).click();
    // "Daily talk" contains "Daily" too; `exact` picks the channel.
    await ana.user.page.getByRole("dialog").getByText("Daily", { exact: true }).click();
    await ana.user.pressInMessages("End");
    await ana.user.choose("Lovely", "Quote");
    // The caret goes behind whatever quoting put into the field, and the words are then typed,
    // because `fill` would replace that content.
    await ana.user.field.press("End");
    await ana.user.page.keyboard.type("thank you");
    await ana.user.page.keyboard.press("Enter");
    const answer = replies.getByRole("article").filter({ hasText: "thank you" });
    await answer.waitFor();
    // The label begins with the sender's name, so the answer must appear as the channel's and not
    // as Ana's. The next check asks the same of the stored message.
    expect(await answer.getAttribute("aria-label")).toMatch(/^Daily, /);
    expect(talk.newest).toMatchObject({ from: -channel.id });
  });

  it("say among the moments, too, whose words a post passes on", async () => {
    // The post is sent by the channel but names Ana as the source of its words, so the two can be
    // told apart in what Ben sees.
    const forwarded = { _: "messageFwdHeader", from_id: peerOf(ana.account.me), date: longAgo } as const;
    others.say(channel, -channel.id, "The kiln is hot", { forwarded });
    const { page } = ben.user;
    // The replies from the test before are still open on Ben's page.
    await page.keyboard.press("Escape");
    // What comes once the moments are open waits until their reader wants it.
    await ben.user.row("Daily").getByText("The kiln is hot").waitFor();
    await page.getByRole("navigation").getByRole("button", { name: "Moments" }).click();
    const post = page.getByRole("article").filter({ hasText: "The kiln is hot" }).last();
    await post.getByText("Forwarded from Ana Lima").waitFor();
    await page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();
  });

  it("publish pictures as they were chosen: what moves goes on moving, and what is long can be read", async () => {
    const painter = new Painter();
    const png = (width: number, height: number) => painter.corners(width, height, "image/png");
    const { page } = ana.user;
    await page.keyboard.press("Escape");
    await page.getByRole("navigation").getByRole("button", { name: "Moments" }).click();
    await page.getByRole("button", { name: "Friends' Moments" }).click();
    await page.getByRole("button", { name: "New post" }).click();
    await page.getByRole("textbox", { name: "Share something…" }).fill("Out of the kiln");
    const pick = page.getByRole("button", { name: "Image", exact: true }).last();
    // Waiting for the chooser has to begin before the click, or its event could pass unnoticed.
    const [chooser] = await Promise.all([page.waitForEvent("filechooser"), pick.click()]);
    // Each file takes another way: the moving PNG ends as a "gif", the picture 15 times as high as
    // wide goes as a file, the ordinary JPEG becomes a photo, and the TIFF can't be opened and is
    // left out.
    const files = {
      "turning.png": movingPng(await png(300, 200), await png(300, 200)),
      "orders.png": await png(600, 9000),
      "bowl.jpg": await painter.corners(640, 360),
      "scan.tif": Buffer.from("II*\0, which no browser shows"),
    };
    const picked = Object.entries(files).map(([name, buffer]) => ({ name, mimeType: "", buffer }));
    await chooser.setFiles(picked);
    await page.getByText("orders.png goes as a file").waitFor();
    await page.getByText("Cannot open scan.tif").waitFor();
    await page.getByRole("button", { name: "Post", exact: true }).click();
    await page.getByText("Posted to Daily").waitFor();
    // Of four picked files three are published, so the last three messages are the whole post. The
    // photo comes first and carries the text, although it was picked third.
    const published = channel.messages.slice(-3).map(({ text, media }) => [mediaKind(media), text]);
    expect(published).toEqual([
      ["photo", "Out of the kiln"],
      ["file", ""],
      ["gif", ""],
    ]);
    await page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();
  });

  it("keep a topic's messages in it, for everybody", async () => {
    await ana.user.openTopic("Town forum", "Short topic");
    await ana.user.send("Only about the short one");
    await ben.user.openTopic("Town forum", "Short topic");
    await ben.user.choose("Only about", "Quote");
    await ben.user.field.press("End");
    await ben.user.page.keyboard.type("so be it");
    await ben.user.page.keyboard.press("Enter");
    await ana.user.bubble("so be it").waitFor();
    // Ben's reply is the newest message by now, as Ana has seen it; its thread must lead to the
    // topic in which he wrote.
    const { thread } = forum.newest!;
    expect(forum.topics.get(thread ?? 0)?.title).toBe("Short topic");
  });

  it("take what is forwarded or shared into the topic that its user chooses among those open to them", async () => {
    const { page } = ben.user;
    await ben.user.open("Daily");
    await ben.user.choose("A new glaze", "Forward");
    // The choice is made twice, the second time after Escape has closed the topics; the list of
    // chats is still open then, so "Forward" isn't chosen again.
    const pickForum = () => page.getByRole("listbox", { name: "Forward to" }).getByText("Town forum").click();
    const topics = page.getByRole("dialog", { name: "Select topic" });
    await pickForum();
    // `count()` doesn't wait, and a list that is still empty would give 0 as well. Once "Long
    // topic" is there, the missing "General" means something.
    await topics.getByRole("button", { name: "Long topic" }).waitFor();
    expect(await topics.getByText("General").count()).toBe(0);
    // Whoever thinks better of it may choose another chat.
    await page.keyboard.press("Escape");
    await topics.waitFor({ state: "detached" });
    await pickForum();
    await topics.getByRole("button", { name: "Short topic" }).click();
    await page.getByText("Forwarded to Town forum").waitFor();
    // Once the newest message has the forwarded text, the thread read next belongs to that message
    // and not to an earlier one.
    await expect.poll(() => forum.newest?.text).toContain("A new glaze");
    expect(forum.newest?.thread).toBe(short.id);

    // In the query %3A stands for a colon and %2F for a slash; the field must show the decoded
    // address at the end.
    const link = "https://t.me/share/url?url=https%3A%2F%2Fexample.org%2Fkiln";
    others.say(channel, -channel.id, `Tell everybody: ${link}`);
    await ben.user.bubble("Tell everybody").getByText(link).click();
    await page.getByRole("listbox", { name: "Share" }).getByText("Town forum").click();
    await topics.getByRole("button", { name: "Short topic" }).click();
    // Sharing leads into the topic and puts the address into its message field, where it is still
    // a draft.
    await page.getByRole("heading", { name: "Short topic" }).waitFor();
    await expect.poll(() => ben.user.field.innerText()).toContain("https://example.org/kiln");
  });
});
