import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import type { AnyKey } from "../../../l10n/AppLocalizations.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { platform } from "../../../platform/Platform.ts";
import { pickFiles, picturesAndVideos } from "../../../platform/pickFiles.ts";
import { maySend } from "../../maySend.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { mediaKind } from "../../model/sending/mediaKind.ts";
import { showCamera } from "./camera/showCamera.tsx";
import type { FileTaker } from "./files/FileTaker.ts";
import { nameByContent } from "./files/nameByContent.ts";
import { PickedFile } from "./files/PickedFile.ts";
import { postedKind } from "./files/postedKind.ts";
import { waitForCopies } from "./files/waitForCopies.tsx";
import { MediaBatch } from "./sheet/MediaBatch.ts";
import { addToOpenSheet, keepMedia, openMediaSendSheet, waitingMedia } from "./sheet/openMediaSendSheet.tsx";

const sounds = ".mp3,.m4a,.aac,.flac,.wav,.ogg,.opus,.amr";

/** Brings files of this machine into a conversation. */
export class Attachments implements FileTaker {
  constructor(private readonly vm: ChatViewModel) {}

  pickPhotos(): Promise<void> {
    return this.trying("composerImage", async () =>
      this.send(await pickFiles({ accept: picturesAndVideos, isMultiple: true }), true),
    );
  }

  takePhoto(): Promise<void> {
    const { vm } = this;
    const batchOf = (file: File) => {
      const kind = mediaKind(file.name);
      return new MediaBatch([{ file: PickedFile.of(file), kind }], kind === "video");
    };
    const take = async () => {
      const file = await showCamera((film) => keepMedia(vm, batchOf(film)));
      if (file) await openMediaSendSheet(vm, batchOf(file));
    };
    return this.trying("composerCamera", () => vm.unfinished("media").use(take));
  }

  pickFiles(): Promise<void> {
    return this.trying("topicPostContentFile", async () => this.send(await pickFiles({ isMultiple: true })));
  }

  /** A sound file of this machine, sent as music. */
  pickLocalAudio(): Promise<void> {
    return this.trying("composerAudio", async () => {
      const [file] = await pickFiles({ accept: sounds });
      if (file) await this.sendAudio(PickedFile.of(file));
    });
  }

  /** Dropped, pasted or picked: they go out once the user has looked at them. */
  async send(files: readonly File[], isPhotoOtherwise = false): Promise<void> {
    await this.review(files.map(PickedFile.of), isPhotoOtherwise);
  }

  async sendClipboard(): Promise<void> {
    try {
      const { channels, files } = platform();
      const picked = (await channels["zelk/clipboard"].read()).map(async ({ path, size }) => {
        const at = path.lastIndexOf("/") + 1;
        const name = await nameByContent(path.slice(at), (length) => files.readBytes(path, length));
        const named = path.slice(0, at) + name;
        if (named !== path) await files.rename(path, named);
        return PickedFile.at(named, size);
      });
      await this.review(await Promise.all(picked));
    } catch (error) {
      showFailure(error);
    }
  }

  private async review(files: readonly PickedFile[], isPhotoOtherwise = false): Promise<void> {
    if (files.length === 0) return;
    const kindOf = (file: PickedFile) => mediaKind(file.name, isPhotoOtherwise);
    // Photos and videos may also go as files.
    const isTaken = (file: PickedFile) =>
      [false, true].some((sendAsFile) => this.vm.allows(postedKind(kindOf(file), sendAsFile)));
    if (!files.some(isTaken)) await Promise.all(files.map((file) => file.whenNamed));
    if (!this.vm.isDisposed && !files.some(isTaken)) {
      for (const file of files) file.dispose();
      showToast("chatCannotSendThis");
      return;
    }
    // Who has chosen may write at once.
    const items = files.map((file) => ({ file, kind: kindOf(file) }));
    const opened = addToOpenSheet(this.vm, items);
    const batch = opened ?? new MediaBatch(items);
    for (const file of files) void file.whenNamed.then(() => batch.setKind(file, kindOf(file)));
    if (!opened) await openMediaSendSheet(this.vm, batch);
  }

  /** Goes on with files that were neither sent nor given up, first with what the user did last. */
  async resume(): Promise<void> {
    for (const content of waitingMedia(this.vm).toReversed())
      if (!this.vm.isDisposed) await openMediaSendSheet(this.vm, MediaBatch.of(content));
  }

  private async sendAudio(file: PickedFile): Promise<void> {
    try {
      const paths = await waitForCopies([file], this.vm);
      if (!paths || this.vm.isDisposed || !(await maySend(this.vm, { kinds: ["audio"] }))) return;
      file.handOver();
      this.vm.sendAudio(paths[0]!);
    } catch (error) {
      showFailure(error);
    } finally {
      file.dispose();
    }
  }

  private async trying(label: AnyKey, work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch {
      showToast(AppStrings.t("composerOpenAttachmentFailed", { value1: telegramText(label) }));
    }
  }
}
