import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { asStored } from "../core/asStored.ts";
import { ok, refuse, server } from "../core/requests.ts";
import { toBase64 } from "../media/bytes.ts";
import { arrive } from "../state/arrive.ts";
import { openPrivateChat } from "../state/openPrivateChat.ts";
import { fromUser } from "../world/message.ts";

const ringing = 1_500;

function change(account: Account, id: number, state: td.CallState): void {
  const old = account.world.calls.get(id);
  if (!old || old.state["@type"] === "callStateDiscarded") return;
  const call = { ...old, state };
  account.world.calls.set(id, call);
  account.emit({ "@type": "updateCall", call });
}

/** Calls ring and are taken, but nothing can be heard: no media server stands behind them. */
export const callRequests = server({
  createCall(account, { user_id, is_video, protocol }) {
    const { calls, users } = account.world;
    users.get(user_id);
    const id = calls.size + 1;
    const state: td.CallState = { "@type": "callStatePending", is_created: true, is_received: false };
    const call: td.call = {
      "@type": "call",
      id,
      unique_id: String(id),
      user_id,
      is_outgoing: true,
      is_video,
      state,
    };
    calls.set(id, call);
    account.emit({ "@type": "updateCall", call });
    account.later(ringing, () => change(account, id, { ...state, is_received: true }));
    account.later(ringing * 2, () => change(account, id, { "@type": "callStateExchangingKeys" }));
    account.later(ringing * 2.5, () =>
      change(account, id, {
        "@type": "callStateReady",
        protocol: asStored<td.callProtocol>(protocol),
        servers: [],
        config: "{}",
        encryption_key: toBase64(new Uint8Array(256).fill(7)),
        emojis: ["🦉", "⛵", "🍋", "🚋"],
        allow_p2p: false,
        is_group_call_supported: false,
        custom_parameters: "",
      }),
    );
    return { "@type": "callId", id };
  },

  acceptCall(account, { call_id }) {
    change(account, call_id, { "@type": "callStateExchangingKeys" });
    return ok;
  },

  discardCall(account, { call_id, duration, is_disconnected }) {
    const { world } = account;
    const call = world.calls.get(call_id) ?? refuse(400, "Call not found");
    const wasTaken = call.state["@type"] === "callStateReady";
    const reason: td.CallDiscardReason = {
      "@type": is_disconnected
        ? "callDiscardReasonDisconnected"
        : wasTaken
          ? "callDiscardReasonHungUp"
          : "callDiscardReasonMissed",
    };
    change(account, call_id, {
      "@type": "callStateDiscarded",
      reason,
      need_rating: false,
      need_debug_information: false,
      need_log: false,
    });
    arrive(world, openPrivateChat(world, call.user_id), {
      sender_id: fromUser(world.users.me),
      content: {
        "@type": "messageCall",
        unique_id: call.unique_id,
        is_video: call.is_video,
        discard_reason: reason,
        duration,
      },
    });
    return ok;
  },

  sendCallSignalingData: () => ok,
});
