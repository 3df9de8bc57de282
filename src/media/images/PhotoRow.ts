import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import type { ListedItems } from "../../base/PagedList.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import type { Renew } from "../../records/followMessages.ts";

/** Messages, the nearest first; more of them come when it has a `state`. */
export interface PhotoList
  extends Partial<Pick<ListedItems<ChatMessage>, "addListener" | "error" | "retry" | "state">> {
  readonly items: readonly ChatMessage[];
  /** About how many there will be, as far as that is known. */
  readonly total?: number;
}

/** With fewer photos before somebody than this, the next ones should come. */
const ahead = 50;
/** A page may have nothing but films. So many are gone through for the next photo, and more when somebody waits for it. */
const mostPages = 5;

/** The photos that somebody looks through. It loads on at both ends. */
export class PhotoRow extends ChangeNotifier {
  private readonly connections = new DisposableStore();

  constructor(
    readonly opened: ChatMessage,
    private after: PhotoList,
    private readonly before: PhotoList = { items: [] },
  ) {
    super();
    for (const list of [before, after]) {
      const connection = list.addListener?.(() => this.notifyListeners());
      if (connection) this.connections.add(connection);
    }
  }

  override dispose(): void {
    this.connections.dispose();
    super.dispose();
  }

  get photos(): readonly ChatMessage[] {
    const { before, after } = this;
    const opened = keyOf(this.opened);
    return [...before.items.toReversed(), ...after.items].filter(
      (message) =>
        message.image &&
        // Turning the pages mustn't uncover what is still covered.
        (keyOf(message) === opened || (ChatMessage.isPhoto(message) && !message.hasSpoiler)),
    );
  }

  /** Of a list that doesn't load on, nobody else takes out what is withdrawn. */
  readonly renew = (renew: Renew): void => {
    const { items, state } = this.after;
    const renewed = renew(items);
    if (state !== undefined || renewed === items) return;
    this.after = { items: renewed };
    this.notifyListeners();
  };

  /** How many are still to come before these and after them; undefined when nobody knows. */
  get missing(): readonly [before: number | undefined, after: number | undefined] {
    return [missingIn(this.before), missingIn(this.after)];
  }

  /** The user looks at the photo with this index, or looks for one beyond the ends. */
  readonly look = (index: number): void => {
    void this.loadOn(this.before, index);
    void this.loadOn(this.after, this.photos.length - 1 - index);
  };

  /** `left` photos are still before the user; below 0 when they wait for one. */
  private async loadOn(list: PhotoList, left: number): Promise<void> {
    // What failed is asked for again only then.
    const isWanted = list.state === "idle" ? left < ahead : list.state === "failed" && left < 0;
    if (!isWanted) return;
    const { length } = this.photos;
    let pages = 0;
    do await list.retry?.();
    while (list.state === "idle" && this.photos.length === length && ++pages < mostPages);
    if (list.state === "failed" && left < 0) showFailure(list.error);
  }
}

/** A message may get another picture: then whoever looks at the old one mustn't keep it. Ids alone are those of one chat. */
export const keyOf = ({ chatId, id, image }: ChatMessage): string => `${chatId}:${id}:${image?.id}`;

function missingIn({ items, state = "complete", total }: PhotoList): number | undefined {
  if (state === "complete") return 0;
  return total === undefined ? undefined : Math.max(0, total - items.length);
}
