import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { reportError } from "../../base/reportError.ts";
import { PickedMedia } from "../../chat/composer/longPosts/PickedMedia.ts";
import type { OutboxOwner } from "../../chat/model/outbox/ChatOutbox.ts";
import { deliver } from "../../chat/model/outbox/deliver.ts";
import type { PreparedMedia } from "../../chat/model/records/PreparedMedia.ts";
import type { ComposedText } from "../../chat/model/records/TextEntityInput.ts";
import { contents } from "../../chat/model/sending/contents.ts";
import type { PostContent } from "../../chat/model/writing/FormContents.ts";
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
  isBusy = false;
  private readonly pictures: UnfinishedForm<readonly string[]>;
  private readonly kept: UnfinishedForm<PostContent>;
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
    return this.kept.content?.text ?? "";
  }

  /** The channel that the user chose. */
  get channelId(): number | undefined {
    return this.kept.content?.channelId;
  }

  get notifiesSubscribers(): boolean {
    return !this.kept.content?.isSilent;
  }

  get isEmpty(): boolean {
    return this.text.trim() === "" && this.photos.items.length === 0;
  }

  /** What is chosen holds for this post alone. */
  change(change: Partial<Post>): void {
    const post = { text: "", entities: [], ...this.kept.content, ...change };
    const isBegun = post.text !== "" || post.channelId !== undefined || post.isSilent;
    this.kept.keep(isBegun ? post : undefined);
    this.notifyListeners();
  }

  /**
   * True once Telegram has it; false when there is nothing to publish or it is being made ready. From `hasLeft` on the
   * channel's outbox has it, and the next one can be written. Fails when it is refused: then it is here again.
   */
  async publish(channelId: number, account: OutboxOwner, hasLeft = () => {}): Promise<boolean> {
    if (this.isBusy || this.isEmpty) return false;
    let leaving: Leaving | undefined;
    this.setBusy(true);
    try {
      leaving = await this.leave(channelId, account);
    } finally {
      this.setBusy(false);
    }
    if (!leaving) return false;
    hasLeft();
    const { post, copies, photos, arrived } = leaving;
    try {
      await arrived;
      deleteAllBut(photos, copies);
      return true;
    } catch (error) {
      const text = [post.text, this.text].filter((part) => part.trim() !== "").join("\n\n");
      this.change({ ...post, ...this.kept.content, text });
      void this.photos.bringBack(copies);
      deleteAllBut(copies, photos);
      throw error;
    }
  }

  /** Undefined when a photo can't be had, which the user was told. */
  private async leave(channelId: number, account: OutboxOwner): Promise<Leaving | undefined> {
    const copies = await this.photos.copies();
    if (!copies) return undefined;
    const prepared = await prepare(copies, account);
    const post = { text: this.text, channelId, isSilent: !this.notifiesSubscribers };
    // All in one step: whatever ends then, one of them has it.
    const arrived = send(account, post, prepared);
    this.kept.keep(undefined);
    this.photos.handOver();
    return { post, copies, photos: prepared.map(({ path }) => path), arrived };
  }

  private setBusy(isBusy: boolean): void {
    this.isBusy = isBusy;
    this.notifyListeners();
  }
}

type Post = Required<Pick<PostContent, "text" | "channelId" | "isSilent">>;

/** What the channel's outbox has now. */
interface Leaving {
  readonly post: Post;
  /** The paths of the photos as they were chosen … */
  readonly copies: readonly string[];
  /** … and as they were sent. */
  readonly photos: readonly string[];
  readonly arrived: Promise<unknown>;
}

async function prepare(
  copies: readonly string[],
  { prepareLocalMedia = async (item) => item }: OutboxOwner,
): Promise<readonly PreparedMedia[]> {
  const photos: PreparedMedia[] = [];
  try {
    // One at a time: large pictures take much memory while they are made smaller.
    for (const path of copies)
      photos.push(await prepareLocalMedia({ path, kind: "photo" }, "compressed", false));
    // A long screenshot goes as a file, which Telegram puts together with no photo.
    if (photos.some(({ kind }) => kind !== photos[0]!.kind))
      throw new ExplainedError(AppStrings.t("momentsPickPhotoFailed"));
    return photos;
  } catch (error) {
    deleteAllBut(
      copies,
      photos.map(({ path }) => path),
    );
    throw error;
  }
}

async function send(
  account: OutboxOwner,
  { channelId, isSilent, ...post }: Post,
  photos: readonly PreparedMedia[],
): Promise<void> {
  const { text, entities } = parseTelegramMarkdown(post.text.trim());
  const words = { text, entities } as ComposedText;
  const parts =
    photos.length === 0
      ? [contents.text(words)]
      : photos.map((photo, index) => contents.media(photo, index === 0 && text ? words : undefined));
  const { arrived } = await deliver(account, channelId, parts, 0, { isSilent });
  await arrived;
}

/** Some photos are sent as they are. */
function deleteAllBut(kept: readonly string[], paths: readonly string[]): void {
  for (const path of paths) if (!kept.includes(path)) void deleteTemporary(path).catch(reportError);
}
