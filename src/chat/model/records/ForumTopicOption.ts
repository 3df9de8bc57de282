export interface ForumTopicOption {
  /** Never 0. */
  readonly id: number;
  readonly name: string;
  /** 0 for none. */
  readonly iconCustomEmojiId: bigint;
  /** An RGB colour; 0 for none. */
  readonly iconColor: number;
}
