import type { MessageTextEntity } from "./MessageTextEntity.ts";
import type { TdFileRef } from "./TdFileRef.ts";

export interface MessageLinkPreview {
  readonly url: string;
  readonly displayUrl: string;
  readonly siteName: string;
  readonly title: string;
  readonly description: string;
  readonly descriptionEntities: readonly MessageTextEntity[];
  readonly image?: TdFileRef;
  readonly imageWidth?: number;
  readonly imageHeight?: number;
  readonly video?: TdFileRef;
  readonly showLargeMedia: boolean;
  readonly showMediaAboveDescription: boolean;
  readonly showAboveText: boolean;
  /** TDLib's name of the kind of preview, such as "linkPreviewTypeVideo"; may be empty. */
  readonly type: string;
}

export const MessageLinkPreview = {
  /**
   * What the preview gives out as the address behind it. A headline may speak of other sites: only one that is or begins
   * with an address counts.
   */
  namedAddress: ({ siteName, title, displayUrl }: MessageLinkPreview): string =>
    [siteName, title].filter((name) => /^\s*(?:https?:|www\.|\S+\s*$)/i.test(name)).join("\n") +
    `\n${displayUrl}`,

  hasText: (preview: MessageLinkPreview): boolean =>
    preview.siteName !== "" ||
    preview.title !== "" ||
    preview.description !== "" ||
    preview.displayUrl !== "",
};
