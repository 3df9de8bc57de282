import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../../base/Disposable.ts";
import { sameData } from "../../../base/sameData.ts";
import { askToDiscard } from "../../../components/overlay/askToDiscard.ts";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { unlessRefused } from "../../../components/overlay/unlessRefused.ts";
import { noticingMs } from "../../../components/pressable/useNoticed.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { maySend } from "../../maySend.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { ComposedText } from "../../model/records/TextEntityInput.ts";
import { editableText } from "../../model/sending/composedText.ts";
import { Attachments } from "../attachments/Attachments.ts";
import type { ComposerEditor } from "../field/ComposerEditor.ts";
import { type ComposerPanel, ComposerPanels } from "../panels/ComposerPanels.ts";
import { askSendDate } from "../schedule/askSendDate.tsx";
import { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";
import { excessOf } from "../text/excessOf.ts";

const typingPauseMs = 4000;

const hasFinePointer = () => matchMedia("(pointer: fine)").matches;

function isRewritten(message: ChatMessage, edited: ComposedText): boolean {
  const before = new EmojiTextEditingController();
  before.load(editableText(message));
  return !sameData(before.toFormatted(), edited);
}

/** Keeps the input field and the conversation's draft in step, and sends what was written. */
export class ChatInputBarState extends ChangeNotifier {
  readonly controller = new EmojiTextEditingController();
  readonly panels = new ComposerPanels();
  readonly attachments: Attachments;
  /** The field on screen. */
  editor: ComposerEditor | null = null;
  private connections = new DisposableStore();
  /** What the field shows of what is being written. */
  private shown: ComposedText | undefined;
  private shownRevision = -1;
  private shownEdit: number | undefined;
  private isTaking = false;
  /** An input method is at work. */
  private release: (() => void) | undefined;
  private lastTyping = Number.NEGATIVE_INFINITY;
  /** The message that the field was last given the keyboard for. */
  private target: ChatMessage | undefined;
  /** Without a revision it ended by itself. */
  private editEnd: { revision?: number; time: number } = { time: Number.NEGATIVE_INFINITY };
  private isAtWork = false;

  constructor(readonly vm: ChatViewModel) {
    super();
    this.attachments = new Attachments(vm);
  }

  /** Follows the model until the returned function is called. */
  connect(): () => void {
    this.connections = new DisposableStore();
    const { writing } = this.vm;
    this.connections.add(writing.addListener(() => this.follow()));
    this.connections.addCallback(() => this.letGo());
    this.target = writing.edited ?? writing.answered;
    this.takeText();
    this.connections.add(this.controller.addListener(() => this.handleChange()));
    // The buttons were drawn before the field had its text.
    this.notifyListeners();
    return () => this.connections.dispose();
  }

  get hasText(): boolean {
    return this.controller.text.trim() !== "";
  }

  /** There is a text, or a caption that is to go. */
  get isReady(): boolean {
    const { editing } = this.vm;
    return this.hasText || (editing !== undefined && ChatMessage.supportsCaptionEdit(editing));
  }

  /** How many characters there are more than Telegram takes. */
  get excess(): number {
    const { text } = this.controller;
    const { maxLength } = this.vm;
    return text.length <= maxLength ? 0 : excessOf(this.controller.toFormatted().text, maxLength);
  }

  /** Opens a panel, or closes it. A keyboard on the screen makes room for it, one on the desk stays with the field. */
  toggle(panel: ComposerPanel): void {
    const next = this.panels.open === panel ? "none" : panel;
    // Who walks by keyboard goes on into the panel.
    const isWalking = document.activeElement?.matches("button:focus-visible");
    if (!hasFinePointer()) this.editor?.view.contentDOM.blur();
    else if (!isWalking) this.editor?.focus();
    this.panels.show(next);
  }

  /** One on the screen comes up where the panel is, as soon as the field is in use. */
  makeRoomForKeyboard(): void {
    if (!hasFinePointer()) this.panels.close();
  }

  /** A panel has done its work, and the user writes on at once. */
  leavePanel(): void {
    this.panels.close();
    this.focusWithoutKeyboard();
  }

  /** Only where no keyboard would come up and cover the screen. */
  focusWithoutKeyboard(): void {
    if (hasFinePointer()) this.editor?.focus();
  }

  send(): Promise<void> {
    return this.once(async () => {
      const { vm } = this;
      await this.editor?.finishComposition();
      if (!this.canSend) return;
      if (!vm.editing && vm.writing.isAboutDeleted) {
        vm.writing.isAboutDeleted = false;
        this.editEnd = { time: performance.now() };
        showToast("refusedDeletedMessage");
        return;
      }
      if (this.hasJustEdited) return;
      if (vm.editing) {
        this.finishEdit(vm.editing);
        return;
      }
      if (!(await maySend(vm, { kinds: ["text"] }))) return;
      // Another field may have it by now, in another layout of the window.
      const { text, entities } = vm.writing.text;
      void vm.sendFormatted(text, entities);
      this.startAnew();
    });
  }

  schedule(): Promise<void> {
    return this.once(async () => {
      await this.editor?.finishComposition();
      if (this.canSend && this.vm.canSchedule) await askSendDate(this.vm, (date) => this.scheduleFor(date));
    });
  }

  /** False when the user may choose again. */
  private async scheduleFor(date: Date): Promise<boolean> {
    const { vm } = this;
    const { text, entities } = vm.writing.text;
    // Sent from another device meanwhile.
    if (text.trim() === "") return true;
    const scheduling = vm.sendFormatted(text, entities, date).then((isTaken) => {
      if (isTaken) showToast("composerScheduleSet");
    });
    this.controller.forgetHistory();
    return unlessRefused(scheduling, showFailure);
  }

  private get canSend(): boolean {
    if (this.excess > 0) showToast("chatMessageTooLong");
    return this.isReady && this.excess === 0;
  }

  /**
   * The second of two quick keys means the edit too, not the draft that is back in the field. So does the first, when the
   * message was deleted just before it.
   */
  private get hasJustEdited(): boolean {
    const { revision = this.controller.revision, time } = this.editEnd;
    return revision === this.controller.revision && performance.now() - time < noticingMs;
  }

  /** Two quick keys or clicks ask only one question. */
  private async once(work: () => Promise<void>): Promise<void> {
    if (this.isAtWork) return;
    this.isAtWork = true;
    try {
      await work();
    } finally {
      this.isAtWork = false;
    }
  }

  /** The next text is an ordinary one. False when it was already. */
  endBanner(): boolean {
    const { editing, replyTo } = this.vm;
    if (editing) void this.giveUpEdit(editing);
    else if (replyTo) this.vm.setReply(undefined);
    return editing !== undefined || replyTo !== undefined;
  }

  private async giveUpEdit(message: ChatMessage): Promise<void> {
    const { vm } = this;
    if (isRewritten(message, this.controller.toFormatted()) && !(await askToDiscard())) return;
    if (vm.editing?.id === message.id) vm.setEdit(undefined);
    this.editEnd = { time: Number.NEGATIVE_INFINITY };
  }

  /** Sends a message's new text, if it is another one. */
  finishEdit(message: ChatMessage, edited = this.controller.toFormatted()): void {
    const { vm } = this;
    if (!isRewritten(message, edited)) vm.setEdit(undefined);
    else {
      vm.editMessageText(message.id, edited.text, edited.entities).catch((error) =>
        showFailure(error, "chatMessageNotSent"),
      );
    }
    this.editEnd = { revision: this.controller.revision, time: performance.now() };
    this.startAnew();
  }

  /** What was sent can't be typed once more by taking back steps. */
  private startAnew(): void {
    this.controller.forgetHistory();
    this.editor?.focus();
  }

  private handleChange(): void {
    const { controller, vm, isTaking } = this;
    if (controller.isComposing) this.release ??= vm.writing.hold();
    if (!isTaking && controller.revision !== this.shownRevision && vm.writing.text === this.shown) {
      this.shownRevision = controller.revision;
      this.shown = controller.toFormatted();
      vm.writing.text = this.shown;
    }
    if (!controller.isComposing) {
      // What changed during the composition had to wait.
      this.letGo();
      this.takeText();
    }
    const now = performance.now();
    // A text that comes from the model is nothing that the user types.
    if (!isTaking && controller.text !== "" && now - this.lastTyping >= typingPauseMs) {
      this.lastTyping = now;
      vm.sendTyping();
    }
    this.notifyListeners();
  }

  private letGo(): void {
    this.release?.();
    this.release = undefined;
  }

  private follow(): void {
    this.takeText();
    const { edited, answered } = this.vm.writing;
    const target = edited ?? answered;
    const isNew = target !== undefined && target !== this.target;
    this.target = target;
    // Who answers or edits wants to write next. The menu where it was chosen gives the keyboard back first.
    if (isNew) requestAnimationFrame(() => this.editor?.focus());
  }

  /** The text was changed elsewhere: on a sheet, on another device, by what was sent or begun. */
  private takeText(): void {
    const { controller, vm } = this;
    const { text, edited, answered } = vm.writing;
    if (text === this.shown || controller.isComposing) return;
    this.shown = text;
    const isOther = edited?.id !== this.shownEdit;
    if (isOther && !edited && !answered) this.editEnd = { time: performance.now() };
    this.shownEdit = edited?.id;
    this.isTaking = true;
    controller.load(text);
    this.isTaking = false;
    this.shownRevision = controller.revision;
    if (isOther) controller.forgetHistory();
  }
}
