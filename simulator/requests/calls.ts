/*
 * Starts, takes and ends phone calls, and passes each step on to `SimulatorOptions.calls` if that
 * is set. The state lives in `PhoneCall`; the handlers look it up by id and check it before they
 * change it. The other program knows a call by its `uniqueId`, while requests name it by `id`.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { ok, refuse, server } from "../core/requests.ts";
import { PhoneCall } from "../state/PhoneCall.ts";

/**
 * In milliseconds: a call starts to ring after 1,500 and is taken after 3,000.
 */
const ringing = 1_500;

const callOf = ({ world }: Account, id: number) => world.calls.get(id) ?? refuse(400, "Call not found");

/**
 * Another program answers when there is one (`SimulatorOptions.calls`). The people of this world take calls too, but
 * their apps don't speak what Zelk speaks.
 */
export const callRequests = server({
  createCall(account, { user_id: userId, is_video: isVideo, protocol }) {
    account.world.users.get(userId);
    const versions = protocol?.library_versions ?? [];
    const call = new PhoneCall(account, { userId, isVideo, versions, isOutgoing: true });
    const { uniqueId: id, key } = call;
    account.options.calls?.send({ id, what: "rings", userId, isVideo, versions, key });
    account.later(ringing, () => call.ring());
    // If nobody has joined by now, a person of this world takes the call, with an empty list of
    // versions.
    account.later(ringing * 2, () => call.isJoined || call.take([]));
    return { "@type": "callId", id: call.id };
  },

  acceptCall(account, { call_id, protocol }) {
    const call = callOf(account, call_id);
    if (!call.isPending) refuse(400, "Call is not pending");
    const versions = protocol?.library_versions ?? [];
    call.take(versions);
    account.options.calls?.send({ id: call.uniqueId, what: "taken", versions });
    return ok;
  },

  discardCall(account, { call_id, duration, is_disconnected }) {
    const call = callOf(account, call_id);
    // Disconnection goes before all else. Otherwise a call that is no longer pending was hung up,
    // and a pending one was missed if outgoing and declined if incoming.
    const reason: td.CallDiscardReason = {
      "@type": is_disconnected
        ? "callDiscardReasonDisconnected"
        : !call.isPending
          ? "callDiscardReasonHungUp"
          : call.isOutgoing
            ? "callDiscardReasonMissed"
            : "callDiscardReasonDeclined",
    };
    call.end(reason, duration);
    account.options.calls?.send({ id: call.uniqueId, what: "over", reason, duration });
    return ok;
  },

  sendCallSignalingData(account, { call_id, data }) {
    const call = callOf(account, call_id);
    if (!call.isReady) refuse(400, "Call is not active");
    account.options.calls?.send({ id: call.uniqueId, what: "signal", data });
    return ok;
  },
});
