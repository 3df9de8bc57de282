import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";

/** Where the photos come from. Loading gives false once there are no more. */
export interface PhotoSource {
  readonly messages: readonly ChatMessage[];
  loadOlder(): Promise<boolean>;
  loadNewer(): Promise<boolean>;
}

/** So near to an end of what is loaded, more should come. */
const near = 5;
/** Pages without a photo that are gone through for the next one. */
const mostPages = 8;

/** The photos that somebody looks through. It only grows: what is deleted meanwhile doesn't move the others. */
export class PhotoRow extends ChangeNotifier {
  /** How many stand before the one that was the first when the row was made. */
  before = 0;
  private position = 0;
  private isLoading = false;

  constructor(
    public photos: readonly ChatMessage[],
    private readonly source?: PhotoSource,
  ) {
    super();
  }

  /** They are at this photo, counted from the one that was the first. */
  readonly look = async (position: number): Promise<void> => {
    this.position = position;
    const { source } = this;
    if (!source || this.isLoading) return;
    this.isLoading = true;
    for (let pages = 0; pages < mostPages && !this.isDisposed; pages++) {
      const index = this.position + this.before;
      const hasCome =
        (index + near >= this.photos.length && (await source.loadNewer())) ||
        (index < near && (await source.loadOlder()));
      if (!hasCome) break;
      if (this.takeIn(source.messages)) pages = 0;
    }
    this.isLoading = false;
  };

  private takeIn(messages: readonly ChatMessage[]): boolean {
    const { photos } = this;
    const others = messages.filter(isOpenPhoto);
    const older = others.filter(({ id }) => id < photos[0]!.id);
    const newer = others.filter(({ id }) => id > photos.at(-1)!.id);
    if (older.length + newer.length === 0) return false;
    this.before += older.length;
    this.photos = [...older, ...photos, ...newer];
    this.notifyListeners();
    return true;
  }
}

/** Turning the pages mustn't uncover what is still covered. */
export function isOpenPhoto(message: ChatMessage): boolean {
  return ChatMessage.isPhoto(message) && !message.hasSpoiler && message.image !== undefined;
}
