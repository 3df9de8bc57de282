import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { reportError } from "../../base/reportError.ts";
import { PickedMedia } from "../../chat/composer/longPosts/PickedMedia.ts";
import type { OutboxOwner } from "../../chat/model/outbox/ChatOutbox.ts";
import { deliver, leaveUnsent } from "../../chat/model/outbox/deliver.ts";
import type { MediaSendItem } from "../../chat/model/records/MediaSendResult.ts";
import type { ComposedText } from "../../chat/model/records/TextEntityInput.ts";
import { contents, type MessageContentInput } from "../../chat/model/sending/contents.ts";
import { localPaths } from "../../chat/model/sending/localContent.ts";
import { groupsOf, withWords } from "../../chat/model/sending/mediaParts.ts";
import type { PostContent } from "../../chat/model/writing/FormContents.ts";
import { type UnfinishedForm, unfinishedForm } from "../../chat/model/writing/UnfinishedForm.ts";
import { parseTelegramMarkdown } from "../../chat/richText/parseTelegramMarkdown.ts";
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
    this.forgetEmpty();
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

  /** Whoever leaves nothing behind has chosen nothing for the next one. */
  forgetEmpty(): void {
    const hasPhotos = this.pictures.content || this.picked?.items.length;
    if (this.text.trim() === "" && !hasPhotos) this.kept.keep(undefined);
  }

  /**
   * True once Telegram has it; false when there is nothing to publish or it is being made ready. From `hasLeft` on the
   * channel's outbox has it, and the next one can be written. Fails when it is refused: then it is here again, unless the
   * next one is for another channel. It stays in its own then.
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
    const { post, parts, copies, arrived } = leaving;
    const sent = localPaths(parts);
    try {
      await arrived;
      deleteAllBut(sent, copies);
      return true;
    } catch (error) {
      const next = this.isEmpty ? undefined : this.kept.content;
      if ((next?.channelId ?? channelId) !== channelId) {
        leaveUnsent(account, channelId, parts, error, { isSilent: post.isSilent });
        deleteAllBut(sent, copies);
        return false;
      }
      const text = [post.text, this.text].filter((part) => part.trim() !== "").join("\n\n");
      this.change({ ...post, ...next, text });
      void this.photos.bringBack(copies);
      deleteAllBut(copies, sent);
      throw error;
    }
  }

  /** Undefined when a photo can't be had, which the user was told. */
  private async leave(channelId: number, account: OutboxOwner): Promise<Leaving | undefined> {
    const picked = await this.photos.copies();
    if (!picked) return undefined;
    const media = await prepare(picked, account);
    const post = { text: this.text, channelId, isSilent: !this.notifiesSubscribers };
    const parts = partsOf(post.text, media);
    // All in one step: whatever ends then, one of them has it.
    const delivery = deliver(account, channelId, parts, 0, { isSilent: post.isSilent });
    this.kept.keep(undefined);
    this.photos.handOver();
    const arrived = delivery.then((sent) => sent.arrived);
    return { post, parts, copies: picked.map(({ path }) => path), arrived };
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
  /** The messages that it became. */
  readonly parts: readonly MessageContentInput[];
  /** The paths of the photos as they were chosen. */
  readonly copies: readonly string[];
  readonly arrived: Promise<unknown>;
}

async function prepare(
  picked: readonly MediaSendItem[],
  { prepareLocalMedia = async (item) => item }: OutboxOwner,
): Promise<readonly MessageContentInput[]> {
  const media: MessageContentInput[] = [];
  try {
    // One at a time: large pictures take much memory while they are made smaller.
    for (const item of picked)
      media.push(contents.media(await prepareLocalMedia(item, "compressed", false), undefined));
    return media;
  } catch (error) {
    deleteAllBut(
      picked.map(({ path }) => path),
      localPaths(media),
    );
    throw error;
  }
}

function partsOf(written: string, media: readonly MessageContentInput[]): readonly MessageContentInput[] {
  const { text, entities } = parseTelegramMarkdown(written.trim());
  const words = { text, entities } as ComposedText;
  // Above whatever comes first: what moves, or went as a file, stands in no album with photos.
  const [first = contents.text(words), ...others] = groupsOf(media, (content) => content["@type"]).flat();
  return [withWords(first, words), ...others];
}

/** Some photos are sent as they are. */
function deleteAllBut(kept: readonly string[], paths: readonly string[]): void {
  for (const path of paths) if (!kept.includes(path)) void deleteTemporary(path).catch(reportError);
}
