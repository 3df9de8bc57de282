import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ChatModelServices } from "../ChatModelServices.ts";
import type { ComposerLocalMediaKind, MediaSendItem, MediaSendResult } from "../records/MediaSendResult.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { withPublicMentions } from "./composedText.ts";
import { contents } from "./contents.ts";
import { foundEntities } from "./foundEntities.ts";
import type { Envelope, Outbox } from "./Outbox.ts";
import type { SendQueue } from "./SendQueue.ts";

type Prepared = readonly [kind: ComposerLocalMediaKind, path: string];

const albumSize = 10;

/** Sends picked files with one caption: photos and videos together, then documents, then animations. */
export class MediaSender {
  constructor(
    private readonly td: TdAccount,
    private readonly queue: SendQueue,
    private readonly outbox: Outbox,
    private readonly services: ChatModelServices,
  ) {}

  send({ items, caption, sendAsFile, quality }: MediaSendResult): Promise<void> {
    if (items.length === 0) return Promise.resolve();
    const envelope = this.outbox.seal();
    return this.queue.run(async () => {
      const prepare = async ({ path, editedPath, kind }: MediaSendItem): Promise<Prepared> => [
        sendAsFile ? "document" : kind,
        (await this.services.prepareLocalMedia?.(editedPath ?? path, kind, quality, sendAsFile)) ??
          editedPath ??
          path,
      ];
      const prepared: Prepared[] = [];
      // One at a time: large pictures take much memory while they are made smaller.
      for (const item of items) prepared.push(await prepare(item));
      const visual = prepared.filter(([kind]) => kind === "photo" || kind === "video");
      const documents = prepared.filter(([kind]) => kind === "document");
      const animations = prepared.filter(([kind]) => kind === "animation");
      let text = await this.caption(caption);
      for (const group of [...slices(visual), ...slices(documents), ...animations.map((one) => [one])]) {
        this.sendGroup(group, text, envelope);
        text = undefined;
        envelope.replyTo = undefined;
      }
    });
  }

  sendOne(kind: ComposerLocalMediaKind, path: string, caption: string): void {
    const envelope = this.outbox.seal();
    void this.queue.run(async () => this.sendGroup([[kind, path]], await this.caption(caption), envelope));
  }

  private sendGroup(group: readonly Prepared[], caption: ComposedText | undefined, envelope: Envelope): void {
    const album = group.map(([kind, path], index) =>
      contents.media(kind, path, index === 0 ? caption : undefined),
    );
    this.outbox.sendNow(album, { ...envelope });
  }

  private async caption(text: string): Promise<ComposedText | undefined> {
    const caption = text.trim();
    if (caption === "") return undefined;
    return withPublicMentions({ text: caption, entities: await foundEntities(this.td, caption) });
  }
}

function slices(all: readonly Prepared[]): (readonly Prepared[])[] {
  const result: (readonly Prepared[])[] = [];
  for (let start = 0; start < all.length; start += albumSize)
    result.push(all.slice(start, start + albumSize));
  return result;
}
