import { useState } from "react";
import { ChatListView } from "../chats/list/ChatListView.tsx";
import { ChatListController } from "../chats/model/ChatListController.ts";

/** Stands in for the main view until it is there. */
export function SignedInPage() {
  const [controller] = useState(() => new ChatListController());
  return <ChatListView controller={controller} />;
}
