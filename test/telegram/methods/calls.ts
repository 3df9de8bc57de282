import { randomBytes } from "node:crypto";
import { TelegramError } from "../line/TelegramSession.ts";
import type { Read } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { keyGroup } from "../world/KeyExchange.ts";
import { PhoneCall } from "../world/PhoneCall.ts";
import type { ServerCall } from "../world/ServerCall.ts";
import type { Methods } from "./Methods.ts";
import { personOf } from "./people.ts";

const endings = {
  phoneCallDiscardReasonMissed: "missed",
  phoneCallDiscardReasonDisconnect: "disconnected",
  phoneCallDiscardReasonHangup: "hungUp",
  phoneCallDiscardReasonBusy: "busy",
  phoneCallDiscardReasonMigrateConferenceCall: "hungUp",
} as const;

/** How two programs find each other for a call. Sound and pictures don't come this way. */
export const calls: Methods = {
  "messages.getDhConfig": (_, { random_length }) => ({
    _: "messages.dhConfig",
    ...keyGroup(),
    version: 1,
    random: randomBytes(random_length),
  }),
  "phone.getCallConfig": () => ({ _: "dataJSON", data: "{}" }),
  "phone.requestCall": (account, query) => {
    const { user_id, video, protocol } = query;
    if (personOf(account, user_id).hidesFromCalls) throw new TelegramError(403, "USER_PRIVACY_RESTRICTED");
    const chat = account.chatOf(user_id);
    const call =
      account.neighbours?.call(account, chat, query) ??
      new PhoneCall(account, chat, true, Boolean(video), protocol);
    return { _: "phone.phoneCall", phone_call: call.waiting };
  },
  "phone.receivedCall": (account, { peer }) => {
    callOf(account, peer).noteRinging();
    return true;
  },
  "phone.acceptCall": (account, { peer, g_b }) => ({
    _: "phone.phoneCall",
    phone_call: callOf(account, peer).take(g_b),
  }),
  "phone.confirmCall": (account, { peer, g_a, key_fingerprint }) => ({
    _: "phone.phoneCall",
    phone_call: callOf(account, peer).confirm(g_a, key_fingerprint),
  }),
  "phone.discardCall": (account, { peer, reason }) =>
    account.updates(...callOf(account, peer).close(endings[reason._], account)),
  "phone.sendSignalingData": (account, { peer, data }) => {
    callOf(account, peer).pass(account, data);
    return true;
  },
  "phone.setCallRating": (account) => account.updates(),
};

function callOf(account: TelegramAccount, { id }: Read<"InputPhoneCall">): ServerCall {
  const calls: readonly ServerCall[] = [...account.calls, ...(account.neighbours?.calls ?? [])];
  const call = calls.find((one) => one.id === id);
  if (!call) throw new TelegramError(400, "CALL_PEER_INVALID");
  if (call.end) throw new TelegramError(400, "CALL_ALREADY_DECLINED");
  return call;
}
