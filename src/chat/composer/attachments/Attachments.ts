import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import type { AnyKey } from "../../../l10n/AppLocalizations.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { formatAt } from "../../../media/files/formatAt.ts";
import { platform } from "../../../platform/Platform.ts";
import { pickFiles, picturesAndVideos } from "../../../platform/pickFiles.ts";
import { maySend } from "../../maySend.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { showCamera } from "./camera/showCamera.tsx";
import type { FileTaker } from "./files/FileTaker.ts";
import { nameByContent } from "./files/nameByContent.ts";
import { PickedFile } from "./files/PickedFile.ts";
import { postedKind } from "./files/postedKind.ts";
import { waitForCopies } from "./files/waitForCopies.tsx";
import { withoutEmpty } from "./files/withoutEmpty.ts";
import { MediaBatch } from "./sheet/MediaBatch.ts";
import { addToOpenSheet, keepMedia, openMediaSendSheet, waitingMedia } from "./sheet/openMediaSendSheet.tsx";

const sounds = ".mp3,.m4a,.aac,.flac,.wav,.ogg,.opus,.amr";

/** Brings files of this machine into a conversation. */
export class Attachments implements FileTaker {
  constructor(private readonly vm: ChatViewModel) {}

  pickPhotos(): Promise<void> {
    return this.trying("composerImage", async () =>
      this.send(await pickFiles({ accept: picturesAndVideos, isMultiple: true })),
    );
  }

  takePhoto(): Promise<void> {
    const { vm } = this;
    const batchOf = (file: File) => new MediaBatch([PickedFile.of(file)], file.type.startsWith("video/"));
    const take = async () => {
      const file = await showCamera((film) => keepMedia(vm, batchOf(film)));
      if (file) await openMediaSendSheet(vm, batchOf(file));
    };
    return this.trying("composerCamera", () => vm.unfinished("media").use(take));
  }

  pickFiles(): Promise<void> {
    return this.trying("topicPostContentFile", async () =>
      this.review((await pickFiles({ isMultiple: true })).map(PickedFile.asFile)),
    );
  }

  /** A sound file of this machine, sent as music. Whatever else is chosen goes the usual way. */
  pickLocalAudio(): Promise<void> {
    return this.trying("composerAudio", async () => {
      const [file] = await pickFiles({ accept: sounds });
      const [sound] = withoutEmpty(file ? [PickedFile.of(file)] : []);
      if (!sound) return;
      const { isSound } = await import("./prepare/isSound.ts");
      await ((await isSound(sound.address)) ? this.sendAudio(sound) : this.review([sound]));
    });
  }

  /** Dropped, pasted or picked: they go out once the user has looked at them. */
  async send(files: readonly File[]): Promise<void> {
    await this.review(files.map(PickedFile.of));
  }

  async sendClipboard(): Promise<void> {
    try {
      const { channels, files } = platform();
      const picked = (await channels["zelk/clipboard"].read()).map(async ({ path, size }) => {
        const at = path.lastIndexOf("/") + 1;
        const named = path.slice(0, at) + nameByContent(path.slice(at), await formatAt(path));
        if (named !== path) await files.rename(path, named);
        return PickedFile.at(named, size);
      });
      await this.review(await Promise.all(picked));
    } catch (error) {
      showFailure(error);
    }
  }

  private async review(picked: readonly PickedFile[]): Promise<void> {
    const files = withoutEmpty(picked);
    if (files.length === 0) return;
    // Photos and videos may also go as files, and what moves as a photo.
    const isTaken = ({ kind }: PickedFile) =>
      [false, true].some((sendAsFile) => this.vm.allows(postedKind(kind, sendAsFile))) ||
      (kind === "animation" && this.vm.allows("photo"));
    if (!files.some(isTaken)) await Promise.all(files.map((file) => file.whenKnown));
    if (!this.vm.isDisposed && !files.some(isTaken)) {
      for (const file of files) file.dispose();
      showToast("chatCannotSendThis");
      return;
    }
    // Who has chosen may write at once.
    if (!addToOpenSheet(this.vm, files)) await openMediaSendSheet(this.vm, new MediaBatch(files));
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
