import { MessageThread } from "../../../src/chat/replies/MessageThread.ts";
import { ReplyDraft } from "../../../src/chat/replies/ReplyDraft.ts";
import type { Walk } from "../Walk.ts";
import { type Deed, nothing } from "./Deed.ts";
import { commented, ownChannel } from "./places.ts";

/** The post whose comments the user joins. */
function postFor(walk: Walk, user?: number): { readonly chatId: number; readonly id: number } {
  const chat = walk.chatAt({ title: "Slow Kitchen", user });
  return { chatId: chat.id, id: [...chat.threads.keys()].at(-1)! };
}

/** The field below that post. */
export function commentOf(walk: Walk, user?: number): ReplyDraft {
  const { chatId, id } = postFor(walk, user);
  return ReplyDraft.of(walk.accountAt({ title: commented, user }).td, chatId, id);
}

function typeComment(walk: Walk): void {
  const { user } = walk.place;
  const draft = commentOf(walk, user);
  const { text } = walk.words.add({ title: commented, user }, walk.time.now);
  walk.note(`types ${text} below a post`);
  draft.text = `${draft.text} ${text}`.trim();
}

/** As the field does it. */
function sendComment(walk: Walk): void {
  const { user } = walk.place;
  const draft = commentOf(walk, user);
  if (draft.text.trim() === "") typeComment(walk);
  const { chatId, id } = postFor(walk, user);
  const thread = new MessageThread(walk.accountAt(walk.place), chatId, id);
  const close = thread.open();
  const reply = draft.take();
  const { text } = reply;
  walk.note(`comments the post with "${text}"`);
  walk.markSent(text, true);
  const giveBack = () => draft.giveBack(reply);
  void draft.inTurn(async () => {
    try {
      const delivery = await thread.send(
        text,
        async () => true,
        () => draft.hasLeft(reply),
      );
      delivery?.arrived.then(close, giveBack);
    } catch {
      giveBack();
    }
  });
}

function typePost(walk: Walk): void {
  const { user } = walk.place;
  const { newPost } = walk.accountAt(walk.place);
  if (newPost.isBusy) return;
  const { text } = walk.words.add({ title: ownChannel, user }, walk.time.now);
  walk.note(`types ${text} for a post`);
  newPost.change({ text: `${newPost.text} ${text}`.trim() });
}

function publish(walk: Walk): void {
  const { user } = walk.place;
  const account = walk.accountAt(walk.place);
  const { newPost } = account;
  if (newPost.isBusy) return;
  if (newPost.text === "") typePost(walk);
  walk.note(`publishes "${newPost.text}"`);
  walk.markSent(newPost.text, true);
  newPost.publish(walk.chatAt({ title: ownChannel, user }).id, account).catch(nothing);
}

/** Files were picked, and their caption is half written. */
function caption(walk: Walk): void {
  const form = walk.model!.unfinished("media");
  const { text } = walk.words.add(walk.place, walk.time.now);
  walk.note(`writes the caption ${text}`);
  const items = [{ path: `/${text}jpg`, kind: "photo", size: 1 }] as const;
  const sheet = { id: text, items, caption: text, sendAsFile: false, quality: "compressed" } as const;
  form.keep([...(form.content ?? []), sheet]);
}

export const forms: readonly Deed[] = [
  { name: "comment", often: 4, act: typeComment },
  { name: "comment", often: 4, act: sendComment },
  { name: "post", often: 2, act: typePost },
  { name: "post", often: 3, act: publish },
  { name: "caption", often: 2, act: caption },
];
