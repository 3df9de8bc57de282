import { showToast } from "../../../components/overlay/showToast.ts";
import type { AnyKey } from "../../../l10n/AppLocalizations.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { platform } from "../../../platform/Platform.ts";
import { pickFiles } from "../../../platform/pickFiles.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";

/** Brings files of this machine into a conversation. */
export class Attachments {
  constructor(private readonly vm: ChatViewModel) {}

  pickPhotos(): Promise<void> {
    return this.pick("composerImage", "image/*,video/*");
  }

  takePhoto(): Promise<void> {
    return this.pick("composerCamera", "image/*");
  }

  pickFiles(): Promise<void> {
    return this.pick("topicPostContentFile", "");
  }

  /** A sound file of this machine, sent as music. */
  async pickLocalAudio(): Promise<void> {
    const [file] = await pickFiles({ accept: ".mp3,.m4a,.aac,.flac,.wav,.ogg,.opus,.amr" });
    if (file) this.vm.sendAudio(await platform().files.takeIn(file, file.name));
  }

  /** Dropped, pasted or picked: they go out once the user has looked at them. */
  async send(files: readonly File[]): Promise<void> {
    for (const file of files) {
      this.vm.sendDocument(await platform().files.takeIn(file, file.name), "");
    }
  }

  private async pick(label: AnyKey, accept: string): Promise<void> {
    try {
      await this.send(await pickFiles({ accept, isMultiple: true }));
    } catch {
      showToast(AppStrings.t("composerOpenAttachmentFailed", { value1: telegramText(label) }));
    }
  }
}
