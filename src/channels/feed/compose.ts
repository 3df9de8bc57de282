import { delay } from "../../base/timing.ts";
import { postedKind } from "../../chat/composer/attachments/files/postedKind.ts";
import {
  type RichTextComposerResult,
  showRichTextComposerSheet,
} from "../../chat/composer/longPosts/showRichTextComposerSheet.tsx";
import { askSendDate } from "../../chat/composer/schedule/askSendDate.tsx";
import { maySend } from "../../chat/maySend.ts";
import type { ChatViewModel } from "../../chat/model/ChatViewModel.ts";
import type { PostedKind } from "../../chat/model/header/PostingRights.ts";
import type { ComposedText } from "../../chat/model/records/TextEntityInput.ts";
import { editableText } from "../../chat/model/sending/composedText.ts";
import type { SendOptions } from "../../chat/model/sending/OutboxBubbles.ts";
import type { UnfinishedForm } from "../../chat/model/writing/UnfinishedForm.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";

/** Without a network, the draft may never be told. */
const draftPatience = 1500;

/** Lets the user write a post for the model's topic. It is the topic's draft until it is sent. False when it wasn't. */
export async function composePost(
  model: ChatViewModel,
  navigator: Navigator,
  { isForLater = false } = {},
): Promise<boolean> {
  const writing = model.post;
  const isStillHere = navigator.markPlace();
  await Promise.race([writing.whenKnown, delay(draftPatience)]);
  if (!isStillHere() || !mayWrite(model)) return false;
  const before = writing.message;
  const pictures = model.unfinished("pictures");
  let isSent = false;
  const send = async (post: RichTextComposerResult, date?: Date) => {
    isSent = deliver(model, post, { date });
    if (isSent) {
      writing.clear();
      pictures.keep(undefined);
    }
    return isSent;
  };
  const release = writing.hold();
  await showRichTextComposerSheet({
    initialText: before,
    hintText: "topicChatComposerPlaceholder",
    submitText: isForLater ? "topicChatSelectTime" : "topicChatPublish",
    maxLength: model.maxTextLength,
    onChange: (text) => {
      writing.message = text;
    },
    onDiscard: () => {
      writing.message = before;
    },
    pictures,
    vm: model,
    accept: async (post) => {
      if (isBlank(post) || !(await maySend(model, { kinds: kindsOf(post), isForLater }))) return false;
      if (!isForLater) return send(post);
      await askSendDate(model, (date) => send(post, date));
      return isSent;
    },
  });
  release();
  // The topic was deleted meanwhile.
  if (model.successorId !== undefined) model.moveWriting(model.successorId);
  return isSent;
}

/** Lets the user answer a post or a comment, which another model may show. The topic's draft stays as it is. */
export async function composeComment(
  model: ChatViewModel,
  message: ChatMessage,
  shownIn: ChatViewModel,
): Promise<void> {
  if (!mayWrite(model, message)) return;
  const form = model.unfinished("comment", message.id);
  const pictures = model.unfinished("pictures", message.id);
  const compose = () =>
    showRichTextComposerSheet({
      ...keptIn(form),
      pictures,
      vm: model,
      title: "messageRepliesTitle",
      hintText: "topicChatBeKindPrompt",
      submitText: "topicChatPublish",
      maxLength: model.maxTextLength,
      accept: async (comment) => {
        if (isBlank(comment) || !(await maySend(model, { kinds: kindsOf(comment), answered: message })))
          return false;
        if (shownIn.wasDeleted(message.id)) {
          // With nothing to answer it would be a post for everybody.
          showToast("refusedDeletedMessage");
          return false;
        }
        const answered = shownIn.message(message.id) ?? message;
        return form.handOver(async () => {
          const isSent = deliver(model, comment, { answered });
          if (isSent) pictures.keep(undefined);
          return isSent;
        });
      },
    });
  await form.use(compose);
}

export async function composeEdit(model: ChatViewModel, message: ChatMessage): Promise<void> {
  const form = model.unfinishedEdit(message);
  await showRichTextComposerSheet({
    ...keptIn(form),
    vm: model,
    initialText: editableText(message),
    title: "chatEditMessageTitle",
    isEdit: true,
    submitText: "messageActionEdit",
    allowMedia: false,
    maxLength: model.maxTextLength,
    accept: async ({ text, entities }) => {
      // The chat's outbox has it now, and gives a refused text back to the form.
      const editing = model.editMessageText(message.id, text, entities, form.basis);
      void editing.catch((error) => showFailure(error, "chatMessageNotSent"));
      return true;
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

const kindsOf = ({ media }: RichTextComposerResult): readonly PostedKind[] =>
  media.length > 0 ? media.map(({ kind }) => postedKind(kind)) : ["text"];

const isBlank = ({ text, media }: RichTextComposerResult) => text.trim() === "" && media.length === 0;

function mayWrite(model: ChatViewModel, answered?: ChatMessage): boolean {
  if (model.isDisposed) return false;
  const hurdle = model.hurdle(answered) ?? (model.allows("text") ? undefined : "chatCannotSendMessages");
  if (hurdle) showToast(hurdle);
  return !hurdle;
}

/** False when it can't go. What Telegram refuses is kept as a failed post. */
function deliver(model: ChatViewModel, post: RichTextComposerResult, options: SendOptions): boolean {
  if (model.isDisposed) return false;
  const { text, entities, media } = post;
  if (media.length > 0 && text.length > model.maxCaptionLength) {
    showToast("chatMessageTooLong");
    return false;
  }
  const words = { text, entities };
  const send = async () => {
    if (media.length === 0) return model.sendText(words, options);
    const bundle = { items: media, caption: text, captionEntities: entities };
    await model.sendMediaBundle({ ...bundle, sendAsFile: false, quality: "compressed" }, options);
    return true;
  };
  void send().then((isTaken) => {
    if (options.date && isTaken) showToast("composerScheduleSet");
  });
  return true;
}
