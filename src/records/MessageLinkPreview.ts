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
  hasText: (preview: MessageLinkPreview): boolean =>
    preview.siteName !== "" ||
    preview.title !== "" ||
    preview.description !== "" ||
    preview.displayUrl !== "",
};
