import type * as td from "../../protocol/generated/td.ts";
import { refuse, server } from "../core/requests.ts";
import { isAdministrator } from "./messageActions.ts";

export const eventLogRequests = server({
  getChatEventLog(account, { chat_id, from_event_id, limit }) {
    const { chats } = account.world;
    const chat = chats.get(chat_id);
    if (!isAdministrator(chats.groupOf(chat)?.status)) refuse(400, "Not enough rights");
    const newest = chat.messages.newest ? [chat.messages.newest] : [];
    const actions: td.ChatEventAction[] = [
      { "@type": "chatEventTitleChanged", old_title: "Canal Street", new_title: chat.record.title },
      { "@type": "chatEventMemberJoined" },
      { "@type": "chatEventSlowModeDelayChanged", old_slow_mode_delay: 0, new_slow_mode_delay: 30 },
      { "@type": "chatEventDescriptionChanged", old_description: "", new_description: chat.description },
      ...newest.map(
        (message): td.ChatEventAction => ({
          "@type": "chatEventMessageDeleted",
          message,
          can_report_anti_spam_false_positive: false,
        }),
      ),
    ];
    const events = actions.map(
      (action, index): td.chatEvent => ({
        "@type": "chatEvent",
        id: String(1000 - index),
        date: account.now() - (index + 1) * 7_200,
        member_id: (chat.members.list[index % chat.members.list.length] as td.chatMember).member_id,
        action,
      }),
    );
    const older =
      from_event_id === "0" ? events : events.filter(({ id }) => Number(id) < Number(from_event_id));
    return { "@type": "chatEvents", events: older.slice(0, limit) };
  },
});
