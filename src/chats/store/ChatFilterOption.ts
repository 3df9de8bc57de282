/** One entry of the folder menu. */
export interface ChatFilterOption {
  /** A folder's name; the key of its text for the option that shows all chats. */
  readonly title: string;
  /** Absent for the option that shows all chats. */
  readonly folderId?: number;
  readonly unreadChatCount: number;
  readonly unreadMessageCount: number;
}
