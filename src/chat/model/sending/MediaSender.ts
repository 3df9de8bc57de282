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
import type { ComposedText, TextEntityInput } from "../records/TextEntityInput.ts";
import { trimmed, withPublicMentions } from "./composedText.ts";
import { contents, type MessageContentInput } from "./contents.ts";
import { foundEntities } from "./foundEntities.ts";
import type { Envelope, Outbox } from "./Outbox.ts";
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

  send(media: MediaSendResult, envelope?: Envelope): Promise<void> {
    const { items, caption, sendAsFile, quality } = media;
    if (items.length === 0) return Promise.resolve();
    const { replyTo, ...fate } = envelope ?? this.outbox.seal();
    const text = caption.trim();
    const isSafe = this.refusals.secure(
      groupsOf(items, ({ kind }) => (sendAsFile ? "document" : kind)).map((group, place) => {
        const own = place === 0 ? text : "";
        const unready = group.map((item) => unpreparedMedia(item, sendAsFile));
        const contents = contentsOf(unready, own === "" ? undefined : { text: own, entities: [] });
        const unprepared = { ...media, items: group, caption: own };
        return { contents, ...fate, unprepared, reason: AppStrings.t("failedUnexpectedly") };
      }),
    );
    return this.queue.run(async () => {
      const prepared: PreparedMedia[] = [];
      // One at a time: large pictures take much memory while they are made smaller.
      for (const item of items) prepared.push(await this.prepare(item, quality, sendAsFile));
      const words = await this.caption(caption, media.captionEntities);
      for (const [place, group] of groupsOf(prepared, ({ kind }) => kind).entries()) {
        const isFirst = place === 0;
        const contents = contentsOf(group, isFirst ? words : undefined);
        this.outbox.sendNow(contents, { ...fate, replyTo: isFirst ? replyTo : undefined });
      }
      isSafe();
      // Copies of private pictures that nobody will send.
      const sent = new Set(prepared.map(({ path }) => path));
      const spare = items.flatMap(({ path, editedPath = path }) => [path, editedPath]);
      for (const path of new Set(spare)) if (!sent.has(path)) void deleteTemporary(path).catch(reportError);
    });
  }

  /** Sends again what a page that ended had no time to make ready. False when the message is none of those. */
  retry(id: number): boolean {
    const refused = this.outbox.takeUnprepared(id);
    if (!refused?.unprepared) return false;
    const { unprepared, topicId, stars, sendDate } = refused;
    void this.send(unprepared, { topicId, stars, sendDate });
    return true;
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

  private async caption(
    text: string,
    entities?: readonly TextEntityInput[],
  ): Promise<ComposedText | undefined> {
    const caption = trimmed({ text, entities: entities ?? [] });
    if (caption.text === "") return undefined;
    return withPublicMentions(
      entities ? caption : { ...caption, entities: await foundEntities(this.td, caption.text) },
    );
  }
}

function unpreparedMedia({ path, editedPath, kind }: MediaSendItem, isPlainFile: boolean): PreparedMedia {
  return { kind: isPlainFile ? "document" : kind, path: editedPath ?? path, isPlainFile };
}

/** What goes out together: photos and videos, then documents; each animation alone. */
function groupsOf<T>(all: readonly T[], kindOf: (one: T) => ComposerLocalMediaKind): (readonly T[])[] {
  const those = (...kinds: ComposerLocalMediaKind[]) => all.filter((one) => kinds.includes(kindOf(one)));
  const alone = those("animation").map((one) => [one]);
  return [...slices(those("photo", "video")), ...slices(those("document")), ...alone];
}

/** The first has the caption. */
function contentsOf(
  group: readonly PreparedMedia[],
  caption: ComposedText | undefined,
): MessageContentInput[] {
  return group.map((one, index) => contents.media(one, index === 0 ? caption : undefined));
}

function slices<T>(all: readonly T[]): (readonly T[])[] {
  const result: (readonly T[])[] = [];
  for (let start = 0; start < all.length; start += albumSize)
    result.push(all.slice(start, start + albumSize));
  return result;
}
