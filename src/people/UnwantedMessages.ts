import { ChangeNotifier, type Listenable } from "../base/ChangeNotifier.ts";
import { DisposableStore } from "../base/Disposable.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import { isSecretChat } from "../tdlib/isSecretChat.ts";
import type { BlockedPeople } from "./BlockedPeople.ts";

/** Tells which texts the user doesn't want to see; notifies when its rules change. */
export interface TextBlocker extends Listenable {
  matches(text: string): boolean;
}

type Words = Partial<ChatMessage> & Pick<ChatMessage, "text">;

/**
 * What the user doesn't want to see: messages of those whom they have blocked, and those whose words their rules name.
 * Whatever shows or tells something of a message asks here first, and listens for other answers.
 */
export class UnwantedMessages extends ChangeNotifier {
  private readonly connections = new DisposableStore();

  constructor(
    private readonly blocked: BlockedPeople,
    private readonly rules: TextBlocker,
  ) {
    super();
    for (const source of [blocked, rules])
      this.connections.add(source.addListener(() => this.notifyListeners()));
  }

  override dispose(): void {
    this.connections.dispose();
    super.dispose();
  }

  /** Of a message that is only quoted, less may be known. */
  has(message: Words): boolean {
    return !isOwnOrNobodys(message) && this.silences(message);
  }

  /** Lists of chats and notifications say nothing of such words either when the user wrote them, or nobody did. */
  silences(message: Words): boolean {
    return (!isOwnOrNobodys(message) && this.isOfBlocked(message)) || this.isNamed(message);
  }

  private isNamed(message: Words): boolean {
    return wordsOf(message).some((words) => this.rules.matches(words));
  }

  /** Only where others talk, too: the history with somebody stays, and a channel has what it writes itself. */
  private isOfBlocked({ senderId = 0, chatId = 0 }: Words): boolean {
    const isBetweenTwo = chatId > 0 || isSecretChat(chatId);
    return !isBetweenTwo && senderId !== chatId && this.blocked.has(senderId);
  }
}

const isOwnOrNobodys = ({ isOutgoing, isService }: Words) => isOutgoing || isService;

/** The text that stands for a file has its name only in part, and the one that stands for a poll nothing of it. */
function wordsOf({ text, isPlaceholder, document, poll, checklist }: Words): readonly string[] {
  if (poll) return [text, poll.question.text, ...poll.options.map((option) => option.text.text)];
  if (checklist) return [text, ...checklist.tasks.map((task) => task.text)];
  return isPlaceholder && document ? [text, document.fileName] : [text];
}
