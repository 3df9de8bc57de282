import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { unlessRefused } from "../../../components/overlay/unlessRefused.ts";
import type { AppModels } from "../../../models/AppModels.ts";
import type { Navigator } from "../../../navigation/Navigator.ts";
import type { PageName, Pages } from "../../../navigation/Pages.ts";
import type { StickerItem } from "../../../stickers/stores/StickerItem.ts";
import { callChatPartner } from "../../callChatPartner.ts";
import { maySend, whyNotNow } from "../../maySend.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { PostedKind } from "../../model/header/PostingRights.ts";
import { formsOfChat, type ListContent } from "../../model/writing/FormContents.ts";
import type { UnfinishedForm } from "../../model/writing/UnfinishedForm.ts";
import type { Attachments } from "../attachments/Attachments.ts";
import { KeptVoices } from "../voice/KeptVoices.ts";
import type { VoiceNote } from "../voice/OggRecording.ts";

/** Another layout of the window draws an open conversation anew: whatever waits in it by then goes on waiting. */
const resumed = new WeakMap<ChatViewModel, Promise<void>>();

const placeToBegin = { latitude: 39.9087, longitude: 116.3975 };

/** What the panels below the input field do in a conversation. */
export class PanelActions {
  readonly voices: KeptVoices;
  private isSendingSticker = false;

  constructor(
    private readonly vm: ChatViewModel,
    private readonly navigator: Navigator,
    readonly attachments: Attachments,
    readonly writeRichText: () => unknown,
    private readonly calls: AppModels["calls"],
  ) {
    this.voices = new KeptVoices(vm);
  }

  /** False when it wasn't sent. Two quick taps mean one sticker. */
  async sendSticker(sticker: StickerItem): Promise<boolean> {
    if (this.isSendingSticker) return false;
    this.isSendingSticker = true;
    try {
      if (!(await maySend(this.vm, { kinds: ["sticker"] }))) return false;
      this.vm.sendSticker(sticker);
      return true;
    } finally {
      this.isSendingSticker = false;
    }
  }

  /** False when it wasn't sent: it waits in the chat then. */
  async sendVoice(note: VoiceNote): Promise<boolean> {
    const { vm, voices } = this;
    if (vm.paidMessageStarCount > 0 || whyNotNow(vm)) {
      // It is safe before the user is asked, or told why it can't go.
      const kept = await voices.add(note);
      return kept !== undefined && voices.send(kept);
    }
    vm.sendRecording(note.bytes, note.duration, note.waveform);
    return true;
  }

  call(isVideo: boolean): void {
    callChatPartner(this.vm, this.calls, isVideo);
  }

  async sendLocation(): Promise<void> {
    const { vm } = this;
    const point = await this.open("locationPicker", {
      center: placeToBegin,
      findsUser: true,
      isSecret: vm.isSecret,
      kept: vm.unfinished("point"),
    });
    if (point && (await maySend(vm, { kinds: ["text"] }))) vm.sendLocation(point.latitude, point.longitude);
  }

  async createPoll(): Promise<void> {
    if (this.allows("poll")) await this.fillIn("poll");
  }

  async createChecklist(): Promise<void> {
    if (this.allows("checklist")) await this.fillIn("checklist");
  }

  /** Opens what the user was filling in here when the program ended, or when they were led elsewhere. */
  resume(): Promise<void> {
    const { vm } = this;
    const resuming = resumed.get(vm) ?? this.goOnWithAll();
    resumed.set(vm, resuming);
    return resuming;
  }

  private async goOnWithAll(): Promise<void> {
    const { vm } = this;
    for (const kind of formsOfChat) {
      const form = vm.unfinished(kind);
      // A notification may have led from a form to its own chat, and the form is just closing.
      await form.whenFree();
      if (vm.isDisposed) return;
      if (form.isWaiting && kind !== "voices") await this.goOn(kind);
    }
  }

  goOn(kind: "poll" | "checklist" | "media"): Promise<void> {
    return kind === "media" ? this.attachments.resume() : this.fillIn(kind);
  }

  private async fillIn(kind: "poll" | "checklist"): Promise<void> {
    const { vm } = this;
    const form = vm.unfinished(kind);
    const onSubmit = (heading: string, entries: readonly string[]) =>
      form.use(() =>
        this.submit(kind, form, (takeBack) =>
          kind === "poll"
            ? vm.sendPoll(heading, entries, takeBack)
            : vm.sendChecklist(heading, entries, takeBack),
        ),
      );
    const isDone = await form.use(async () => {
      await this.open(`${kind}Composer`, { form, onSubmit });
      return !form.content;
    });
    // Another one may have waited for that.
    if (isDone && form.isWaiting && !vm.isDisposed) await this.fillIn(kind);
  }

  async pickAudio(): Promise<void> {
    const { vm, attachments } = this;
    await this.open("audioSearch", {
      onSendAudio: async (chatId, message) =>
        (await maySend(vm, { kinds: ["audio"] })) &&
        unlessRefused(vm.sendAudioFromMessage(chatId, message), (error) =>
          showFailure(error, "audioSearchSendAudioFailed"),
        ),
      onPickLocalAudio: () => attachments.pickLocalAudio(),
    });
  }

  private async open<K extends PageName>(name: K, input: Pages[K]["input"]) {
    const release = this.vm.occupy();
    try {
      return await this.navigator.push(name, input);
    } finally {
      release();
    }
  }

  /** Says so when the chat doesn't take such messages. */
  private allows(kind: PostedKind): boolean {
    const isAllowed = this.vm.allows(kind);
    if (!isAllowed) showToast("chatCannotSendThis");
    return isAllowed;
  }

  /** False when the form stays open with what was written. */
  private async submit(
    kind: "checklist" | "poll",
    form: UnfinishedForm<ListContent>,
    send: (takeBack: () => boolean) => Promise<void>,
  ): Promise<boolean> {
    const { vm } = this;
    if (!(await maySend(vm, { kinds: [kind] }))) return false;
    const tell = (error: unknown) => showFailure(error, "chatMessageNotSent");
    const sending = form.handOver(async () => {
      let isBack = true;
      try {
        await send(() => {
          isBack = !vm.isDisposed && !form.content;
          return isBack;
        });
      } catch (error) {
        if (isBack) throw error;
        // The chat was closed, or the next one begun: the outbox keeps this one.
        tell(error);
      }
      return true;
    });
    return unlessRefused(sending, tell);
  }
}
