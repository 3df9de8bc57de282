import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../../base/Disposable.ts";
import { sameData } from "../../../base/sameData.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { agreesToPay } from "../../agreesToPay.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { ComposedText } from "../../model/records/TextEntityInput.ts";
import { showFailure } from "../../showFailure.ts";
import type { ComposerEditor } from "../field/ComposerEditor.ts";
import { askSendDate } from "../schedule/askSendDate.tsx";
import { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";

const typingPauseMs = 4000;

/** Keeps the input field and the conversation's draft in step, and sends what was written. */
export class ChatInputBarState extends ChangeNotifier {
  readonly controller = new EmojiTextEditingController();
  /** The field on screen. */
  editor: ComposerEditor | null = null;
  private connections = new DisposableStore();
  private shownDraft = -1;
  private shownEdit: number | undefined;
  private reportedRevision = -1;
  private isTakingDraft = false;
  private lastTyping = Number.NEGATIVE_INFINITY;
  /** The message that the field was last given the keyboard for. */
  private target: ChatMessage | undefined;
  /** A message being edited, as it came into the field. */
  private original: ComposedText | undefined;

  constructor(readonly vm: ChatViewModel) {
    super();
  }

  /** Follows the model until the returned function is called. */
  connect(): () => void {
    this.connections = new DisposableStore();
    this.connections.add(this.vm.addListener(() => this.follow()));
    this.target = this.vm.editTarget ?? this.vm.replyTarget;
    this.takeDraft();
    this.connections.add(this.controller.addListener(() => this.handleChange()));
    return () => this.connections.dispose();
  }

  get hasText(): boolean {
    return this.controller.text.trim() !== "";
  }

  async send(): Promise<void> {
    const { vm } = this;
    await this.editor?.finishComposition();
    if (!this.hasText) return;
    if (vm.editing) {
      this.finishEdit(vm.editing.id);
      return;
    }
    if (!(await this.agreesToPay("composerSend"))) return;
    const { text, entities } = this.controller.toFormatted();
    void vm.sendFormatted(text, entities);
    this.startAnew();
  }

  async schedule(): Promise<void> {
    const { vm } = this;
    await this.editor?.finishComposition();
    if (!this.hasText || vm.editing) return;
    const date = await askSendDate();
    if (!date || this.connections.isDisposed) return;
    if (date.getTime() <= Date.now()) return showToast("composerSchedulePickTime");
    if (!(await this.agreesToPay("composerScheduleConfirm"))) return;
    // Sent from another device meanwhile. The date would otherwise wait for the next message.
    if (!this.hasText) return;
    const { text, entities } = this.controller.toFormatted();
    vm.scheduledSendDate = Math.floor(date.getTime() / 1000);
    const answer = vm.sendFormatted(text, entities);
    this.startAnew();
    if (await answer) showToast("composerScheduleSet");
  }

  private finishEdit(messageId: number): void {
    const { vm } = this;
    const edited = this.controller.toFormatted();
    if (this.original && sameData(this.original, edited)) vm.setEdit(undefined);
    else {
      vm.editMessageText(messageId, edited.text, edited.entities).catch((error) =>
        showFailure("chatMessageNotSent", error),
      );
    }
    this.startAnew();
  }

  /** What was sent can't be typed once more by taking back steps. */
  private startAnew(): void {
    this.controller.forgetHistory();
    this.editor?.focus();
  }

  private async agreesToPay(confirmText: TextKey): Promise<boolean> {
    return (await agreesToPay(this.vm, confirmText)) && !this.connections.isDisposed;
  }

  private handleChange(): void {
    const { controller, vm } = this;
    // A draft that came during a composition had to wait.
    this.takeDraft();
    if (controller.revision !== this.reportedRevision) {
      this.reportedRevision = controller.revision;
      const { text, entities } = controller.toFormatted();
      vm.setDraft(controller.text, entities, text);
    }
    const now = performance.now();
    // A text that comes from the model is nothing that the user types.
    if (!this.isTakingDraft && controller.text !== "" && now - this.lastTyping >= typingPauseMs) {
      this.lastTyping = now;
      vm.sendTyping();
    }
    this.notifyListeners();
  }

  private follow(): void {
    this.takeDraft();
    const target = this.vm.editTarget ?? this.vm.replyTarget;
    const isNew = target !== undefined && target !== this.target;
    this.target = target;
    // Who answers or edits wants to write next. The menu where it was chosen gives the keyboard back first.
    if (isNew) requestAnimationFrame(() => this.editor?.focus());
  }

  /** The model changed the draft: it came from elsewhere, was sent, or makes room for an edit. */
  private takeDraft(): void {
    const { vm, controller } = this;
    if (vm.draftRevision === this.shownDraft || controller.isComposing) return;
    this.shownDraft = vm.draftRevision;
    const isOtherText = vm.editTarget?.id !== this.shownEdit;
    this.shownEdit = vm.editTarget?.id;
    this.isTakingDraft = true;
    controller.hold(() => {
      controller.load(vm.draft);
      this.reportedRevision = controller.revision;
    });
    this.isTakingDraft = false;
    if (!isOtherText) return;
    controller.forgetHistory();
    this.original = vm.editTarget && controller.toFormatted();
  }
}
