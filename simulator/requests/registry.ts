import type { Registry } from "../core/requests.ts";
import { authorizationRequests } from "./authorization.ts";
import { chatPlaceRequests } from "./chatPlaces.ts";
import { chatRequests } from "./chats.ts";
import { historyRequests } from "./history.ts";
import { optionRequests } from "./options.ts";
import { userRequests } from "./users.ts";

export const registry: Registry = {
  ...authorizationRequests,
  ...optionRequests,
  ...userRequests,
  ...chatRequests,
  ...chatPlaceRequests,
  ...historyRequests,
};
