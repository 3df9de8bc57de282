/*
 * Gives administrators a group's event log page by page: the chat's own events first, then made-up
 * past ones no older than the group's date.
 */
import { refuse, server } from "../core/requests.ts";
import { isAdministrator } from "../state/members.ts";
import { pastEvents } from "../world/pastEvents.ts";

export const eventLogRequests = server({
  getChatEventLog(account, { chat_id, from_event_id, limit }) {
    const { world } = account;
    const chat = world.chats.get(chat_id);
    const group = world.chats.groupOf(chat) ?? refuse(400, "Chat is not a supergroup");
    if (!isAdministrator(group.status)) refuse(400, "Not enough rights to get event log");
    const past = pastEvents(world, chat).filter(({ date }) => date >= group.date);
    const events = [...chat.events, ...past];
    // "0" starts at the first event. Ids are compared as numbers, since as text "9" would come
    // after "10"; the named event itself is left out.
    const older =
      from_event_id === "0" ? events : events.filter(({ id }) => Number(id) < Number(from_event_id));
    return { "@type": "chatEvents", events: older.slice(0, Math.min(limit, 100)) };
  },
});
