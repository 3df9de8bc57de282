import type { Disposable } from "../../../base/Disposable.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { RowAnchor } from "../../transcript/ScrollAnchor.ts";
import { AdSlots, type TranscriptAds } from "./AdSlots.ts";
import type { MessageAnchor } from "./ChatAnchors.ts";
import type { FollowedMessages } from "./EndFollower.ts";
import { EndRows, type ScreenRow } from "./EndRows.ts";
import { EntryList } from "./EntryList.ts";
import { endHeight } from "./endHeight.ts";
import { type OpeningAnchor, unreadShare } from "./openingAnchor.ts";
import type { TranscriptView } from "./TranscriptView.ts";

/** The conversation's rows, and where its messages are in the view. */
export class ShownMessages implements FollowedMessages, Disposable {
  readonly entries: EntryList;
  private readonly ends: EndRows;
  private readonly ads: AdSlots | undefined;
  view: TranscriptView | null = null;

  constructor(
    private readonly model: ChatViewModel,
    ads: TranscriptAds | undefined,
    onAds: () => void,
  ) {
    this.entries = new EntryList(model);
    this.ends = new EndRows(model);
    this.ads = ads && new AdSlots(ads, model, onAds);
  }

  dispose(): void {
    this.ads?.dispose();
  }

  get rows(): readonly ScreenRow[] {
    return this.ends.rows;
  }

  /** False when nothing changed. The view is given when the reader has seen the rows in it. */
  update(dividerId: number | undefined, seenIn?: TranscriptView | null): boolean {
    this.entries.update(dividerId);
    this.ads?.update(this.entries.rows, seenIn);
    return this.ends.update(this.ads?.rows ?? this.entries.rows);
  }

  /** An ad after the newest message is nothing that anybody has to reach. */
  get distanceToEnd(): number {
    const { view, ads } = this;
    return view ? Math.max(0, view.distanceToEnd - (ads?.footHeight(view) ?? 0)) : 0;
  }

  /** Of what is loaded. */
  get isNearEnd(): boolean {
    return this.distanceToEnd <= endHeight;
  }

  /** The newest message is in the view. */
  get hasEndInView(): boolean {
    return !this.model.hasNewerMessages && this.isNearEnd;
  }

  get newestId(): number {
    return this.model.window.newestVisible?.id ?? 0;
  }

  nextAfter(messageId: number): number | undefined {
    const { window } = this.model;
    // What the user is sending didn't come: others still take their place before it.
    for (const { id, isSending } of window.after(messageId))
      if (!isSending && window.isVisible(id)) return id;
    return undefined;
  }

  placeBelowRead(messageId: number): RowAnchor {
    const { view, entries } = this;
    const top = unreadShare * (view?.height ?? 0) + entries.headingHeight(messageId);
    return { row: entries.keyOf(messageId)!, top };
  }

  show(anchor: OpeningAnchor | "end", duration = 0): void {
    const { view, entries } = this;
    if (anchor === "end") {
      view?.show("end", { duration });
      return;
    }
    const withHeading = "share" in anchor && anchor.withHeading;
    const row = withHeading ? entries.headingOf(anchor.messageId) : entries.keyOf(anchor.messageId);
    const top = "top" in anchor ? anchor.top : anchor.share * (view?.height ?? 0);
    if (row) view?.show({ row, top }, { duration });
  }

  /** Undefined while the message isn't drawn. */
  boxOf(messageId: number): ReturnType<TranscriptView["boxOf"]> {
    const row = this.entries.keyOf(messageId);
    return row === undefined ? undefined : this.view?.boxOf(row);
  }

  messagesIn(rows: readonly string[]): readonly number[] {
    return rows.flatMap((row) => this.entries.messagesIn(row));
  }

  /** The message that lies across an edge of the view, or next to it. */
  atEdge(edge: "top" | "bottom"): number | undefined {
    const { view, model } = this;
    if (!view) return undefined;
    const isInView = ({ id }: ChatMessage) => {
      const box = this.boxOf(id);
      return box && box.bottom > 0 && box.top < view.height;
    };
    return edge === "top" ? model.messages.find(isInView)?.id : model.messages.findLast(isInView)?.id;
  }

  /** What the view holds; nothing at the end. */
  get anchor(): MessageAnchor | undefined {
    const { view } = this;
    if (!view || view.distanceToEnd < 1 || view.anchor === "end") return undefined;
    const { anchor } = view;
    const messageId = this.messageNextTo(anchor.row);
    const row = view.boxOf(anchor.row);
    const message = messageId && this.boxOf(messageId);
    // Other rows may have moved already, when the layout changes and the chat closes for that.
    return row && message ? { messageId, top: anchor.top + message.top - row.top } : undefined;
  }

  /** What isn't sent yet has another id once the chat opens again. */
  private messageNextTo(rowId: string): number | undefined {
    const { entries, rows, model } = this;
    for (const { id } of rows.slice(rows.findIndex((row) => row.id === rowId))) {
      const message = model.message(entries.messageAt(id) ?? 0);
      if (message && ChatMessage.isSent(message)) return message.id;
    }
    return model.messages.findLast(ChatMessage.isSent)?.id;
  }
}
