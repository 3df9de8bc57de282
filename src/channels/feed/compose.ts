import { delay } from "../../base/timing.ts";
import { agreesToPay } from "../../chat/agreesToPay.ts";
import { mediaKind } from "../../chat/composer/attachments/files/mediaKind.ts";
import { SheetDraft } from "../../chat/composer/longPosts/SheetDraft.ts";
import {
  type RichTextComposerResult,
  showRichTextComposerSheet,
} from "../../chat/composer/longPosts/showRichTextComposerSheet.tsx";
import { askSendDate } from "../../chat/composer/schedule/askSendDate.tsx";
import type { ChatViewModel } from "../../chat/model/ChatViewModel.ts";
import type { UnfinishedForm } from "../../chat/model/forms/UnfinishedForm.ts";
import { type ComposedText, emptyText } from "../../chat/model/records/TextEntityInput.ts";
import { editableText } from "../../chat/model/sending/composedText.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";

/** Without a network, the draft may never be told. */
const draftPatience = 1500;

/** Lets the user write a post for the model's topic. It is the topic's draft until it is sent. */
export async function composePost(model: ChatViewModel, { isForLater = false } = {}): Promise<void> {
  await Promise.race([model.whenDraftLoaded, delay(draftPatience)]);
  if (!mayWrite(model)) return;
  const before = model.draft;
  const draft = new SheetDraft(model, before);
  let isDelivered = false;
  const send = async (post: RichTextComposerResult, date?: Date) => {
    const arrived = draft.takeArrived();
    isDelivered = await deliver(model, post, date);
    if (!isDelivered && !model.isDisposed) draft.resume(post);
    if (isDelivered && arrived.text !== "") model.putDraft(arrived);
    return isDelivered;
  };
  await showRichTextComposerSheet({
    initialText: before,
    hintText: "topicChatComposerPlaceholder",
    submitText: isForLater ? "topicChatSelectTime" : "topicChatPublish",
    maxLength: model.maxTextLength,
    onChange: draft.keep,
    onDiscard: draft.takeBack,
    pictures: model.unfinished("pictures"),
    vm: model,
    accept: async (post) => {
      if (isBlank(post) || !(await agreesToPay(model, Math.max(1, post.media.length)))) return false;
      if (!isForLater) return send(post);
      await askSendDate((date) => send(post, date));
      return isDelivered;
    },
  });
}

/** Lets the user answer a post or a comment. The topic's draft stays as it is. */
export async function composeComment(model: ChatViewModel, message: ChatMessage): Promise<void> {
  await Promise.race([model.whenDraftLoaded, delay(draftPatience)]);
  if (!mayWrite(model)) return;
  const { draft } = model;
  const form = model.unfinished("comment", message.id);
  await showRichTextComposerSheet({
    ...keptIn(form),
    pictures: model.unfinished("pictures", message.id),
    vm: model,
    title: "messageRepliesTitle",
    hintText: "topicChatBeKindPrompt",
    submitText: "topicChatPublish",
    maxLength: model.maxTextLength,
    accept: async (comment) => {
      if (isBlank(comment) || !(await agreesToPay(model, Math.max(1, comment.media.length)))) return false;
      model.setReply(message);
      const isTaken = await form.handOver(() => deliver(model, comment));
      if (!isTaken) model.setReply(undefined);
      model.putDraft(draft);
      return isTaken;
    },
  });
}

export async function composeEdit(model: ChatViewModel, message: ChatMessage): Promise<void> {
  await showRichTextComposerSheet({
    ...keptIn(model.unfinishedEdit(message)),
    vm: model,
    initialText: editableText(message),
    title: "chatEditMessageTitle",
    submitText: "messageActionEdit",
    allowMedia: false,
    maxLength: model.maxTextLength,
    accept: async ({ text, entities }) => {
      try {
        await model.editMessageText(message.id, text, entities);
        return true;
      } catch (error) {
        showFailure(error, "chatMessageNotSent");
        return false;
      }
    },
  });
}

/** Half-written it waits until the user comes back to the message. */
function keptIn(form: Pick<UnfinishedForm<ComposedText>, "content" | "keep">) {
  return {
    keptText: form.content,
    onChange: (text: ComposedText) => form.keep(text.text.trim() === "" ? undefined : text),
    onDiscard: () => form.keep(undefined),
  };
}

const isBlank = ({ text, media }: RichTextComposerResult) => text.trim() === "" && media.length === 0;

function mayWrite(model: ChatViewModel): boolean {
  if (model.isDisposed) return false;
  const canWrite = model.allows("text");
  if (!canWrite) showToast(model.composerNotice || "chatCannotSendMessages");
  return canWrite;
}

/** False when it was refused: the sheet still has everything then. */
async function deliver(model: ChatViewModel, post: RichTextComposerResult, date?: Date): Promise<boolean> {
  if (model.isDisposed) return false;
  const { text, entities, media } = post;
  if (media.length > 0 && text.length > model.maxCaptionLength) {
    showToast("chatMessageTooLong");
    return false;
  }
  model.scheduledSendDate = date && Math.floor(date.getTime() / 1000);
  if (media.length === 0) {
    if (!(await model.sendFormatted(text, entities))) return false;
  } else {
    const items = media.map((path) => ({ path, kind: mediaKind(path, true) }));
    // What is refused from here on is kept as a failed post.
    void model.sendMediaBundle({
      items,
      caption: text,
      captionEntities: entities,
      sendAsFile: false,
      quality: "compressed",
    });
    model.putDraft(emptyText);
  }
  if (date) showToast("composerScheduleSet");
  return true;
}
