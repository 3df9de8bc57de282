import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";

interface ActionLook {
  readonly icon: AppIconName;
  readonly label: TextKey;
  readonly isRed?: true;
}

/** Everything that a message's menu can offer. */
export const messageActionLooks = {
  retry: { icon: "refresh", label: "messageActionRetry" },
  sendNow: { icon: "send", label: "composerSend" },
  schedule: { icon: "clock", label: "composerSchedulePickTime" },
  copy: { icon: "copy", label: "messageActionCopy" },
  selectText: { icon: "cursorText", label: "messageActionSelectText" },
  edit: { icon: "pencil", label: "messageActionEdit" },
  translate: { icon: "translate", label: "messageActionTranslate" },
  reply: { icon: "quote", label: "messageActionQuote" },
  replies: { icon: "comments", label: "messageActionReplies" },
  forward: { icon: "forward", label: "messageActionForward" },
  playMuted: { icon: "speakerOff", label: "messageActionPlayMuted" },
  addToPlaylist: { icon: "playlist", label: "musicPlayerAddToPlaylist" },
  multiSelect: { icon: "multiSelect", label: "messageActionMultiSelect" },
  pinTodo: { icon: "pin", label: "messageActionSetTodo" },
  unpinTodo: { icon: "pin", label: "messageActionUnsetTodo" },
  readLater: { icon: "readLater", label: "readLaterAction" },
  save: { icon: "savedMessages", label: "messageActionFavorite" },
  saveToDevice: { icon: "download", label: "messageActionSaveImage" },
  saveSticker: { icon: "smiley", label: "imageEditAdd" },
  viewStickerSet: { icon: "sticker", label: "messageActionSticker" },
  delete: { icon: "trash", label: "chatDelete", isRed: true },
} as const satisfies Record<string, ActionLook>;

export type MessageAction = keyof typeof messageActionLooks;
