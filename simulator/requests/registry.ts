import type { Registry } from "../core/requests.ts";
import { authorizationRequests } from "./authorization.ts";
import { botRequests } from "./bots.ts";
import { callRequests } from "./calls.ts";
import { chatPositionRequests } from "./chatPositions.ts";
import { chatRequests } from "./chats.ts";
import { eventLogRequests } from "./eventLog.ts";
import { fileRequests } from "./files.ts";
import { groupRequests } from "./groups.ts";
import { historyRequests } from "./history.ts";
import { inviteLinkRequests } from "./inviteLinks.ts";
import { languageRequests } from "./languages.ts";
import { leavingRequests } from "./leavingChats.ts";
import { linkRequests } from "./links.ts";
import { administratorRequests, memberRequests } from "./members.ts";
import { messageActionRequests } from "./messageActions.ts";
import { notificationRequests } from "./notifications.ts";
import { optionRequests } from "./options.ts";
import { pollRequests } from "./polls.ts";
import { proxyRequests } from "./proxies.ts";
import { reactionRequests } from "./reactions.ts";
import { safetyRequests } from "./safety.ts";
import { searchRequests } from "./search.ts";
import { secretChatRequests } from "./secretChats.ts";
import { senderRequests } from "./senders.ts";
import { sendingRequests } from "./sending.ts";
import { settingsRequests } from "./settings.ts";
import { stickerRequests } from "./stickers.ts";
import { storyRequests } from "./stories.ts";
import { topicRequests } from "./topics.ts";
import { userRequests } from "./users.ts";

/** Every request that the simulator knows, by "@type". */
export const registry: Registry = {
  ...administratorRequests,
  ...authorizationRequests,
  ...botRequests,
  ...chatPositionRequests,
  ...chatRequests,
  ...fileRequests,
  ...groupRequests,
  ...historyRequests,
  ...inviteLinkRequests,
  ...languageRequests,
  ...leavingRequests,
  ...linkRequests,
  ...memberRequests,
  ...messageActionRequests,
  ...notificationRequests,
  ...optionRequests,
  ...pollRequests,
  ...proxyRequests,
  ...reactionRequests,
  ...safetyRequests,
  ...searchRequests,
  ...sendingRequests,
  ...settingsRequests,
  ...stickerRequests,
  ...storyRequests,
  ...topicRequests,
  ...secretChatRequests,
  ...senderRequests,
  ...callRequests,
  ...eventLogRequests,
  ...userRequests,
};
