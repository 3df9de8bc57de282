import type { ChatList } from "../../../protocol/generated/td.ts";

/** One of TDLib's chat lists; a number is the id of a folder. */
export type ChatListRef = "main" | "archive" | number;

export const ChatListRef = {
  /** Undefined for a list that the program doesn't show. */
  of(list: ChatList | undefined): ChatListRef | undefined {
    switch (list?.["@type"]) {
      case "chatListMain":
        return "main";
      case "chatListArchive":
        return "archive";
      case "chatListFolder":
        return list.chat_folder_id;
      default:
        return undefined;
    }
  },

  toTd(list: ChatListRef) {
    if (list === "main") return { "@type": "chatListMain" } as const;
    if (list === "archive") return { "@type": "chatListArchive" } as const;
    return { "@type": "chatListFolder", chat_folder_id: list } as const;
  },
};
