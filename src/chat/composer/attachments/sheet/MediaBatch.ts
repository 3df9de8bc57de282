import { ChangeNotifier } from "../../../../base/ChangeNotifier.ts";
import { deleteTemporary } from "../../../../platform/deleteTemporary.ts";
import { fileAddress } from "../../../../platform/fileAddress.ts";
import type {
  ComposerLocalMediaKind,
  MediaSendQuality,
  MediaSendResult,
} from "../../../model/records/MediaSendResult.ts";
import type { PickedFile } from "../files/PickedFile.ts";

export interface BatchItem {
  readonly file: PickedFile;
  readonly kind: ComposerLocalMediaKind;
  /** The path of the copy that the user edited. */
  readonly editedPath?: string;
}

/** Photos and videos make one album, files another, and animations go out alone. */
const places: Readonly<Record<ComposerLocalMediaKind, number>> = {
  photo: 0,
  video: 0,
  document: 1,
  animation: 2,
};

/** The files that the user is about to send. They are shown in the order in which they go out. */
export class MediaBatch extends ChangeNotifier {
  sendAsFile = false;
  quality: MediaSendQuality = "compressed";
  private chosen: readonly BatchItem[];
  private currentKey: number;

  constructor(items: readonly BatchItem[]) {
    super();
    this.chosen = items;
    this.currentKey = this.items[0]!.file.key;
  }

  get items(): readonly BatchItem[] {
    if (this.sendAsFile) return this.chosen;
    return this.chosen.toSorted((one, other) => places[one.kind] - places[other.kind]);
  }

  get current(): BatchItem {
    return this.items.find(({ file }) => file.key === this.currentKey)!;
  }

  get showsQuality(): boolean {
    return this.chosen.some(({ kind }) => kind === "photo" || kind === "video");
  }

  get canEdit(): boolean {
    return !this.sendAsFile && this.current.kind === "photo";
  }

  select({ file }: BatchItem): void {
    this.currentKey = file.key;
    this.notifyListeners();
  }

  setQuality(quality: MediaSendQuality): void {
    this.quality = quality;
    this.sendAsFile = false;
    this.notifyListeners();
  }

  setSendAsFile(): void {
    this.sendAsFile = true;
    this.notifyListeners();
  }

  /** The last one stays: without it there is nothing to send. */
  remove(item: BatchItem): void {
    const { items } = this;
    if (items.length < 2) return;
    const place = items.indexOf(item);
    if (item === this.current) this.currentKey = (items[place + 1] ?? items[place - 1]!).file.key;
    this.chosen = this.chosen.filter((other) => other !== item);
    discard(item);
    this.notifyListeners();
  }

  /** Moves an item to the place of another, as far as they go out together. */
  move(item: BatchItem, to: BatchItem | undefined): void {
    const { items } = this;
    if (!to || to === item || (!this.sendAsFile && places[to.kind] !== places[item.kind])) return;
    this.chosen = items.filter((other) => other !== item).toSpliced(items.indexOf(to), 0, item);
    this.notifyListeners();
  }

  setEdited(item: BatchItem, editedPath: string): void {
    const now = this.chosen.find(({ file }) => file === item.file);
    if (!now || this.isDisposed) {
      void deleteTemporary(editedPath);
      return;
    }
    if (now.editedPath) void deleteTemporary(now.editedPath);
    this.chosen = this.chosen.map((other) => (other === now ? { ...now, editedPath } : other));
    this.notifyListeners();
  }

  /** What goes out; all files are in the host by then, and belong to their messages. */
  async handOver(caption: string): Promise<MediaSendResult> {
    const { items, sendAsFile, quality } = this;
    const paths = await Promise.all(items.map(({ file }) => file.path()));
    for (const { file } of items) file.handOver();
    this.chosen = items.map(({ file, kind }) => ({ file, kind }));
    return {
      items: items.map(({ kind, editedPath }, index) => ({ path: paths[index]!, kind, editedPath })),
      caption: caption.trim(),
      sendAsFile,
      quality,
    };
  }

  /** What wasn't handed over leaves no copy. */
  override dispose(): void {
    super.dispose();
    for (const item of this.chosen) discard(item);
  }
}

function discard({ file, editedPath }: BatchItem): void {
  file.dispose();
  if (editedPath) void deleteTemporary(editedPath);
}

/** Where views find an item as it will be sent. */
export function addressOf({ file, editedPath }: BatchItem): string {
  return editedPath ? fileAddress(editedPath) : file.address;
}
