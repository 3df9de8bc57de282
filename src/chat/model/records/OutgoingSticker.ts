/** What a sticker needs to be sent. */
export interface OutgoingSticker {
  readonly fileId: number;
  readonly remoteId?: string;
  readonly width: number;
  readonly height: number;
  readonly emoji: string;
}
