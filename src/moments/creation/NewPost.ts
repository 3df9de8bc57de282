import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { reportError } from "../../base/reportError.ts";
import { PickedMedia } from "../../chat/composer/longPosts/PickedMedia.ts";
import type { OutboxOwner } from "../../chat/model/outbox/ChatOutbox.ts";
import { deliver } from "../../chat/model/outbox/deliver.ts";
import type { PreparedMedia } from "../../chat/model/records/PreparedMedia.ts";
import type { ComposedText } from "../../chat/model/records/TextEntityInput.ts";
import { contents } from "../../chat/model/sending/contents.ts";
import { type UnfinishedForm, unfinishedForm } from "../../chat/model/writing/UnfinishedForm.ts";
import { parseTelegramMarkdown } from "../../chat/richText/parseTelegramMarkdown.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { ExplainedError } from "../../l10n/ExplainedError.ts";
import { deleteTemporary } from "../../platform/deleteTemporary.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** It belongs to no chat yet. */
const noChat = 0;

/**
 * What the user is about to publish in a channel. It stays until Telegram has it, wherever they go meanwhile, also
 * when the program is loaded anew.
 */
export class NewPost extends ChangeNotifier {
  /** The channel that the user chose. */
  channelId: number | undefined;
  notifiesSubscribers = true;
  isBusy = false;
  private written: string | undefined;
  private readonly pictures: UnfinishedForm<readonly string[]>;
  private readonly kept: UnfinishedForm<ComposedText>;
  private picked: PickedMedia | undefined;

  constructor(td: TdAccount) {
    super();
    this.pictures = unfinishedForm(td, "pictures", { chatId: noChat });
    this.kept = unfinishedForm(td, "post", { chatId: noChat });
  }

  override dispose(): void {
    this.picked?.dispose();
    super.dispose();
  }

  get photos(): PickedMedia {
    if (!this.picked) {
      this.picked = new PickedMedia({ onlyPhotos: true, most: 10, kept: this.pictures });
      this.picked.addListener(() => this.notifyListeners());
    }
    return this.picked;
  }

  get text(): string {
    return this.written ?? this.kept.content?.text ?? "";
  }

  set text(text: string) {
    this.written = text;
    this.kept.keep(text.trim() === "" ? undefined : { text, entities: [] });
    this.notifyListeners();
  }

  get isEmpty(): boolean {
    return this.text.trim() === "" && this.photos.items.length === 0;
  }

  choose(choice: Partial<Pick<NewPost, "channelId" | "notifiesSubscribers">>): void {
    Object.assign(this, choice);
    this.notifyListeners();
  }

  /** True once Telegram has it; false when there is nothing to publish or it is under way. Fails when it is refused. */
  async publish(channelId: number, account: OutboxOwner): Promise<boolean> {
    if (this.isBusy || this.isEmpty) return false;
    this.setBusy(true);
    const { text } = this;
    const photos: PreparedMedia[] = [];
    try {
      const copies = await this.photos.copies();
      if (!copies) return false;
      const { prepareLocalMedia: prepare = async (item) => item } = account;
      // One at a time: large pictures take much memory while they are made smaller.
      for (const path of copies) photos.push(await prepare({ path, kind: "photo" }, "compressed", false));
      if (photos.some(({ kind }) => kind !== "photo"))
        throw new ExplainedError(AppStrings.t("momentsPickPhotoFailed"));
      await this.pictures.handOver(() => this.send(account, channelId, photos).then(() => true));
      this.text = "";
      this.photos.clear();
      return true;
    } catch (error) {
      this.text = text;
      const picked = this.photos.items.map(({ copy }) => copy);
      for (const { path } of photos)
        if (!picked.includes(path)) void deleteTemporary(path).catch(reportError);
      throw error;
    } finally {
      this.setBusy(false);
    }
  }

  private async send(
    account: OutboxOwner,
    channelId: number,
    photos: readonly PreparedMedia[],
  ): Promise<void> {
    const { text, entities } = parseTelegramMarkdown(this.text.trim());
    const words = { text, entities } as ComposedText;
    const parts =
      photos.length === 0
        ? [contents.text(words)]
        : photos.map((photo, index) => contents.media(photo, index === 0 && text ? words : undefined));
    // From here on the channel's outbox has it, also in the next page; this one still shows it.
    this.written = this.text;
    this.kept.keep(undefined);
    const { arrived } = await deliver(account, channelId, parts, 0, { isSilent: !this.notifiesSubscribers });
    await arrived;
  }

  private setBusy(isBusy: boolean): void {
    this.isBusy = isBusy;
    this.notifyListeners();
  }
}
