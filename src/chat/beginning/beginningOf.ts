import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageChecklist } from "../../records/MessageChecklist.ts";
import type { MessageLinkPreview } from "../../records/MessageLinkPreview.ts";
import type { MessagePoll } from "../../records/MessagePoll.ts";
import type { Allowance } from "./Allowance.ts";

/** What the elements cost besides their text, in tenths of a millisecond. */
const costs = { row: 3, option: 7, task: 10, button: 5, reaction: 5 };

/** A message as far as it can be drawn at once, whatever it holds; the same object if that is all of it. */
export function beginningOf(message: ChatMessage, allowance: Allowance): ChatMessage {
  const wasSpent = allowance.isSpent;
  allowance.isSpent = false;
  const { text, entities } = allowance.text({ text: message.text, entities: message.textEntities });
  const drawn: ChatMessage = {
    ...message,
    text,
    textEntities: entities,
    poll: message.poll && pollOf(message.poll, allowance),
    checklist: message.checklist && checklistOf(message.checklist, allowance),
    linkPreview: message.linkPreview && previewOf(message.linkPreview, allowance),
    ...translationOf(message, allowance),
    reactions: allowance.list(message.reactions, costs.reaction),
    buttonRows: allowance.list(message.buttonRows, costs.row, (row) =>
      allowance.list(row, costs.button, (button) => ({ ...button, text: allowance.plainText(button.text) })),
    ),
  };
  const isWhole = !allowance.isSpent;
  allowance.isSpent ||= wasSpent;
  return isWhole ? message : drawn;
}

function pollOf(poll: MessagePoll, allowance: Allowance): MessagePoll {
  const question = allowance.text(poll.question);
  const description = poll.description && allowance.text(poll.description);
  const options = allowance.list(poll.options, costs.option, (option) => ({
    ...option,
    text: allowance.text(option.text),
  }));
  // The user sees their own answer, wherever it stands: it also tells that they have voted.
  const ownBelow = poll.options.slice(options.length).find(({ isChosen }) => isChosen);
  return {
    ...poll,
    question,
    description,
    options: ownBelow ? [...options, ownBelow] : options,
    explanation: poll.explanation && allowance.text(poll.explanation),
  };
}

function checklistOf(list: MessageChecklist, allowance: Allowance): MessageChecklist {
  const title = allowance.plainText(list.title);
  const tasks = allowance.list(list.tasks, costs.task, (task) => ({
    ...task,
    text: allowance.plainText(task.text),
  }));
  return { ...list, title, tasks, furtherTasks: list.tasks.slice(tasks.length) };
}

function previewOf(preview: MessageLinkPreview, allowance: Allowance): MessageLinkPreview {
  const { text, entities } = allowance.text({
    text: preview.description,
    entities: preview.descriptionEntities,
  });
  return { ...preview, description: text, descriptionEntities: entities };
}

function translationOf({ translationText, translationEntities }: ChatMessage, allowance: Allowance) {
  if (!translationText) return {};
  const { text, entities } = allowance.text({ text: translationText, entities: translationEntities });
  return { translationText: text, translationEntities: entities };
}
