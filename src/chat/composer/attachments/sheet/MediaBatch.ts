import { ChangeNotifier } from "../../../../base/ChangeNotifier.ts";
import type { Size } from "../../../../base/logicalPixels.ts";
import { withTimeout } from "../../../../base/timing.ts";
import type { PictureEdits } from "../../../../imageEditor/PictureEdits.ts";
import { deleteTemporary } from "../../../../platform/deleteTemporary.ts";
import { fileAddress } from "../../../../platform/fileAddress.ts";
import type {
  ComposerLocalMediaKind,
  MediaSendQuality,
  MediaSendResult,
} from "../../../model/records/MediaSendResult.ts";
import type { MediaContent } from "../../../model/writing/FormContents.ts";
import { PickedFile } from "../files/PickedFile.ts";
import { photoSizeAt } from "../files/pictureSize.ts";

export interface BatchItem {
  readonly file: PickedFile;
  /** What the file turned out to be. */
  readonly kind: ComposerLocalMediaKind;
  /** The path of the copy that the user edited. */
  readonly editedPath?: string;
}

/** Nobody waits longer for a picture's size before their message appears. */
const patienceMs = 700;

/** Photos and videos make one album, files another, and animations go out alone. */
const orderOf: Readonly<Record<ComposerLocalMediaKind, number>> = {
  photo: 0,
  video: 0,
  document: 1,
  animation: 2,
};

/** The files that the user is about to send. They are shown in the order in which they go out. */
export class MediaBatch extends ChangeNotifier {
  id: string = crypto.randomUUID();
  sendAsFile = false;
  quality: MediaSendQuality = "compressed";
  caption = "";
  /** What is being done to the current photo in the editor. */
  edits: PictureEdits | undefined;
  private chosen: readonly BatchItem[];
  private currentKey: number;

  constructor(
    files: readonly PickedFile[],
    readonly isFilm = false,
  ) {
    super();
    this.chosen = files.map((file) => this.follow(file));
    this.currentKey = this.items[0]!.file.key;
  }

  /** One that was left unfinished. */
  static of({ id, items, caption, sendAsFile, quality, isFilm, drawing }: MediaContent): MediaBatch {
    const batch = new MediaBatch(
      items.map(({ path, size }) => PickedFile.at(path, size)),
      isFilm,
    );
    batch.chosen = batch.chosen.map((item, index) => ({ ...item, editedPath: items[index]!.editedPath }));
    for (const item of batch.chosen) sizeOf(item).catch(() => {});
    Object.assign(batch, { id, caption, sendAsFile, quality, edits: drawing?.edits });
    if (drawing) batch.select(batch.items[drawing.index]!);
    return batch;
  }

  /** What can be gone on with later: files that aren't copied yet have no place. */
  get content(): MediaContent | undefined {
    const { id, caption, sendAsFile, quality, isFilm, edits } = this;
    const copied = this.items.filter(({ file }) => file.copy);
    const index = copied.indexOf(this.current);
    if (copied.length === 0) return undefined;
    return {
      id,
      items: copied.map(({ file, kind, editedPath }) => ({
        path: file.copy!,
        size: file.size,
        kind,
        editedPath,
      })),
      caption,
      sendAsFile,
      quality,
      isFilm,
      drawing: edits && index >= 0 ? { index, edits } : undefined,
    };
  }

  /** There is more to lose than the choice of files. */
  get isWritten(): boolean {
    return (
      this.isFilm ||
      this.caption.trim() !== "" ||
      this.chosen.some(({ editedPath }) => editedPath !== undefined)
    );
  }

  get items(): readonly BatchItem[] {
    if (this.sendAsFile) return this.chosen;
    return this.chosen.toSorted((one, other) => orderOf[one.kind] - orderOf[other.kind]);
  }

  get current(): BatchItem {
    return this.items.find(({ file }) => file.key === this.currentKey)!;
  }

  get showsQuality(): boolean {
    return this.chosen.some(({ kind }) => kind === "photo" || kind === "video");
  }

  get canEdit(): boolean {
    return !this.sendAsFile && isPicture(this.current);
  }

  write(caption: string): void {
    this.caption = caption;
    this.notifyListeners();
  }

  setEdits(edits: PictureEdits | undefined): void {
    this.edits = edits;
    this.notifyListeners();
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

  /** Pasted or dropped right behind the others. */
  add(files: readonly PickedFile[]): void {
    this.chosen = [...this.chosen, ...files.map((file) => this.follow(file))];
    this.notifyListeners();
  }

  /** Whose photos are to be made smaller. Edited ones could be read. */
  get compressed(): readonly PickedFile[] {
    if (this.sendAsFile || this.quality !== "compressed") return [];
    return this.items.filter(({ editedPath }) => !editedPath).map(({ file }) => file);
  }

  /** The last one stays: without it there is nothing to send. */
  remove(item: BatchItem): void {
    const { items } = this;
    if (items.length < 2) return;
    const index = items.indexOf(item);
    if (item === this.current) this.currentKey = (items[index + 1] ?? items[index - 1]!).file.key;
    this.chosen = this.chosen.filter((other) => other !== item);
    discard(item);
    this.notifyListeners();
  }

  /** Moves an item to the place of another, as far as they go out together. */
  move(item: BatchItem, to: BatchItem | undefined): void {
    const { items } = this;
    if (!to || to === item || (!this.sendAsFile && orderOf[to.kind] !== orderOf[item.kind])) return;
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
    const edited = { ...now, editedPath };
    this.chosen = this.chosen.map((other) => (other === now ? edited : other));
    sizeOf(edited).catch(() => {});
    this.notifyListeners();
  }

  /** What goes out once the host has all files. The user may change it until then. */
  async finish(): Promise<MediaSendResult> {
    const sizes = new Map(
      await Promise.all(
        this.items.map(async (item) => {
          const measuring = this.sendAsFile ? undefined : withTimeout(sizeOf(item), patienceMs);
          const [, size] = await Promise.all([item.file.path(), measuring?.catch(() => undefined)]);
          return [item.file, size] as const;
        }),
      ),
    );
    const { items, sendAsFile, quality, caption } = this;
    return {
      items: items.map(({ file, kind, editedPath }) => ({
        path: file.copy!,
        kind,
        editedPath,
        ...sizes.get(file),
      })),
      caption: caption.trim(),
      sendAsFile,
      quality,
    };
  }

  /** What a file is may only be known once it was looked at. */
  private follow(file: PickedFile): BatchItem {
    file.addListener(() => {
      const { kind } = file;
      if (this.chosen.some((item) => item.file === file && item.kind !== kind))
        this.chosen = this.chosen.map((item) => (item.file === file ? { ...item, kind } : item));
      this.notifyListeners();
    });
    return { file, kind: file.kind };
  }

  /** The files outlive this batch: they belong to messages, or to one who goes on with it. */
  leaveFiles(): void {
    for (const { file } of this.chosen) file.handOver();
    this.chosen = this.items.map(({ file, kind }) => ({ file, kind }));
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

/** Usually it is known when the user is done, and no message changes its height. */
async function sizeOf({ file, editedPath }: BatchItem): Promise<Size | null | undefined> {
  const size = await file.pixels;
  if (!editedPath) return size;
  const edited = await photoSizeAt(fileAddress(editedPath));
  // What was cut out of a long picture goes as a photo, and a narrow strip of a photo as a file.
  file.fit(edited);
  return edited;
}

/** Its sender can see and edit it, also when it is so long that it goes as a file. */
export const isPicture = ({ file, kind }: BatchItem): boolean => kind === "photo" || file.isTooLong;

/** Where views find an item as it will be sent. */
export function addressOf({ file, editedPath }: BatchItem): string {
  return editedPath ? fileAddress(editedPath) : file.address;
}
