import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { type ComposedText, emptyText } from "../../model/records/TextEntityInput.ts";
import { joined, trimmed } from "../../model/sending/composedText.ts";
import { mergeDraft } from "../text/mergeDraft.ts";

/** As long as a sheet is open, the conversation's draft has what is written there, which so outlives the page. */
export class SheetDraft {
  /** What joined the draft meanwhile, such as a message that was refused: it stays there, and is no part of the post. */
  private arrived = emptyText;
  private kept: ComposedText;
  private revision: number;
  private readonly isEdit: boolean;

  constructor(
    private readonly vm: ChatViewModel,
    private readonly before: ComposedText,
  ) {
    this.kept = before;
    this.revision = vm.draftRevision;
    this.isEdit = vm.editTarget !== undefined;
  }

  readonly keep = (post: ComposedText): void => {
    if (!this.follow()) return;
    this.kept = both(this.arrived, post);
    this.vm.setDraft(this.kept.text, this.kept.entities);
  };

  /** The post was thrown away. */
  readonly takeBack = (): void => {
    if (this.follow()) this.vm.putDraft(both(this.before, this.arrived));
  };

  /** Sending the post empties the draft: gives what has to be put back into it then. */
  takeArrived(): ComposedText {
    return this.follow() ? this.arrived : emptyText;
  }

  /** The post was refused. It has come back to the draft, and is still in the sheet. */
  resume(post: ComposedText): void {
    this.revision = this.vm.draftRevision;
    this.keep(post);
  }

  /** False when the draft isn't that of the sheet any more. */
  private follow(): boolean {
    const { vm, kept } = this;
    if (vm.draftRevision === this.revision) return true;
    if (this.isEdit || vm.editTarget) return false;
    this.arrived = both(this.arrived, trimmed(mergeDraft(kept.text, emptyText, vm.draft)));
    this.revision = vm.draftRevision;
    return true;
  }
}

const both = (first: ComposedText, second: ComposedText) =>
  second.text.trim() === "" ? first : joined(first, second);
