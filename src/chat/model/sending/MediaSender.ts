import { reportError } from "../../../base/reportError.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { deleteTemporary } from "../../../platform/deleteTemporary.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ChatModelServices } from "../ChatModelServices.ts";
import type {
  ComposerLocalMediaKind,
  MediaSendItem,
  MediaSendQuality,
  MediaSendResult,
} from "../records/MediaSendResult.ts";
import type { PreparedMedia } from "../records/PreparedMedia.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { withPublicMentions } from "./composedText.ts";
import { contents, type MessageContentInput } from "./contents.ts";
import { foundEntities } from "./foundEntities.ts";
import type { Outbox } from "./Outbox.ts";
import type { RefusedMessages } from "./RefusedMessages.ts";
import type { SendQueue } from "./SendQueue.ts";

const albumSize = 10;

/** Sends picked files with one caption: photos and videos together, then documents, then animations. */
export class MediaSender {
  constructor(
    private readonly td: TdAccount,
    private readonly queue: SendQueue,
    private readonly outbox: Outbox,
    private readonly refusals: RefusedMessages,
    private readonly services: ChatModelServices,
  ) {}

  send({ items, caption, sendAsFile, quality }: MediaSendResult): Promise<void> {
    if (items.length === 0) return Promise.resolve();
    const envelope = this.outbox.seal();
    const unprepared = items.map((item) => unpreparedMedia(item, sendAsFile));
    const text = caption.trim();
    const isSafe = this.refusals.secure(
      messagesOf(unprepared, text === "" ? undefined : { text, entities: [] }).map((contents) => {
        const { stars, sendDate } = envelope;
        return { contents, stars, sendDate, reason: AppStrings.t("failedUnexpectedly") };
      }),
    );
    return this.queue.run(async () => {
      const prepared: PreparedMedia[] = [];
      // One at a time: large pictures take much memory while they are made smaller.
      for (const item of items) prepared.push(await this.prepare(item, quality, sendAsFile));
      for (const contents of messagesOf(prepared, await this.caption(text))) {
        this.outbox.sendNow(contents, { ...envelope });
        envelope.replyTo = undefined;
      }
      isSafe();
      // Copies of private pictures that nobody will send.
      const sent = new Set(prepared.map(({ path }) => path));
      const spare = items.flatMap(({ path, editedPath = path }) => [path, editedPath]);
      for (const path of new Set(spare)) if (!sent.has(path)) void deleteTemporary(path).catch(reportError);
    });
  }

  sendOne(kind: ComposerLocalMediaKind, path: string, caption: string): void {
    const envelope = this.outbox.seal();
    void this.queue.run(async () => {
      this.outbox.sendNow([contents.media({ kind, path }, await this.caption(caption))], envelope);
    });
  }

  private async prepare(
    item: MediaSendItem,
    quality: MediaSendQuality,
    sendAsFile: boolean,
  ): Promise<PreparedMedia> {
    const prepared = await this.services.prepareLocalMedia?.(item, quality, sendAsFile);
    return prepared ?? unpreparedMedia(item, sendAsFile);
  }

  private async caption(text: string): Promise<ComposedText | undefined> {
    const caption = text.trim();
    if (caption === "") return undefined;
    return withPublicMentions({ text: caption, entities: await foundEntities(this.td, caption) });
  }
}

function unpreparedMedia({ path, editedPath, kind }: MediaSendItem, isPlainFile: boolean): PreparedMedia {
  return { kind: isPlainFile ? "document" : kind, path: editedPath ?? path, isPlainFile };
}

/** Photos and videos, then documents, then animations; several contents make an album. The first has the caption. */
function messagesOf(
  media: readonly PreparedMedia[],
  caption: ComposedText | undefined,
): MessageContentInput[][] {
  const visual = media.filter(({ kind }) => kind === "photo" || kind === "video");
  const documents = media.filter(({ kind }) => kind === "document");
  const animations = media.filter(({ kind }) => kind === "animation");
  const groups = [...slices(visual), ...slices(documents), ...animations.map((one) => [one])];
  return groups.map((group, place) =>
    group.map((one, index) => contents.media(one, place + index === 0 ? caption : undefined)),
  );
}

function slices(all: readonly PreparedMedia[]): (readonly PreparedMedia[])[] {
  const result: (readonly PreparedMedia[])[] = [];
  for (let start = 0; start < all.length; start += albumSize)
    result.push(all.slice(start, start + albumSize));
  return result;
}
