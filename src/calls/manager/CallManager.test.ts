import { expect, it, onTestFinished, vi } from "vitest";
import type { call, error } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { Deferred } from "../../base/Deferred.ts";
import { mediaKeys } from "../../media/sound/mediaKeys.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import type { CallMediaEngine } from "../engine/CallMediaEngine.ts";
import { CallManager } from "./CallManager.ts";

class FakeEngine extends ChangeNotifier implements CallMediaEngine {
  readonly protocol = { versions: ["zelk-1"], min: 65, max: 92 };
  readonly localVideo = null;
  readonly remoteVideo = null;
  readonly isConnected = true;
  openDevices = vi.fn(async () => {});
  start = vi.fn();
  receiveSignaling = vi.fn();
  stop = vi.fn();
  setMuted = vi.fn();
  setSpeaker = vi.fn();
  setVideoEnabled = vi.fn();
  switchCamera = vi.fn();
}

const pending: call["state"] = { "@type": "callStatePending", is_created: true, is_received: true };

async function prepare() {
  const { client, library } = await startTestClient();
  library.answer("discardCall", { "@type": "ok" }).answer("createCall", { "@type": "callId", id: 5 });
  const engine = new FakeEngine();
  const tones = { syncPhase: vi.fn(), stop: vi.fn() };
  const lock = { isDecoy: false };
  const calls = new CallManager({ client, newEngine: () => engine, tones, isDecoy: () => lock.isDecoy });
  calls.start();
  // Other tests have sounds.
  onTestFinished(() => mediaKeys.keepQuiet(calls, false));
  const tell = (id: number, state: call["state"], isOutgoing = false) =>
    library.push({
      "@type": "updateCall",
      call: {
        "@type": "call",
        id,
        unique_id: "0",
        user_id: 70 + id,
        is_outgoing: isOutgoing,
        is_video: false,
        state,
      },
    });
  const discarded = () => library.requests("discardCall").map(({ call_id }) => call_id);
  return { client, library, engine, calls, lock, tell, discarded };
}

it("doesn't ring anybody once the user has hung up, however late the answers come", async () => {
  const { calls, engine, library, discarded } = await prepare();
  const permission = new Deferred<void>();
  engine.openDevices.mockReturnValueOnce(permission.promise);
  const first = calls.startCall(7, { isVideo: false });
  calls.end();
  permission.resolve();
  await first;
  expect(library.requests("createCall")).toEqual([]);

  const created = new Deferred<{ "@type": string }>();
  library.answer("createCall", () => created.promise);
  const second = calls.startCall(7, { isVideo: false });
  await library.nextRequest("createCall");
  calls.end();
  created.resolve({ "@type": "callId", id: 6 } as { "@type": string });
  await second;
  expect([calls.call, discarded()]).toEqual([null, [6]]);
});

it("two taps call once, and what TDLib tells before it gives the id still counts", async () => {
  const { calls, library, tell } = await prepare();
  library.answer("createCall", () => {
    tell(5, pending, true);
    return { "@type": "callId", id: 5 };
  });
  await Promise.all([calls.startCall(75, { isVideo: false }), calls.startCall(75, { isVideo: true })]);
  expect(library.requests("createCall")).toHaveLength(1);
  expect(calls.call).toMatchObject({ id: 5, phase: "ringingOutgoing", isVideo: false });
});

it("refuses a second caller and keeps the call that there is", async () => {
  const { calls, engine, tell, discarded } = await prepare();
  tell(1, pending);
  tell(2, pending);
  tell(2, {
    "@type": "callStateDiscarded",
    reason: { "@type": "callDiscardReasonDeclined" },
    need_rating: false,
    need_debug_information: false,
    need_log: false,
  });
  expect([calls.call?.id, discarded(), engine.stop.mock.calls.length]).toEqual([1, [2], 0]);
  calls.end();
  // TDLib may tell once more of what was declined.
  tell(1, pending);
  expect(calls.call).toBeNull();
});

it.each([
  { theirs: "30", isVideo: true, kept: 5, gone: 9, devices: [[true]] },
  { theirs: "10", isVideo: true, kept: 9, gone: 5, devices: [[true], [true]] },
  { theirs: "10", isVideo: false, kept: 9, gone: 5, devices: [[false], [false]] },
])("keeps one of two calls that cross, the same as the other side: %o", async (given) => {
  const { calls, engine, library, discarded } = await prepare();
  library.answer("acceptCall", { "@type": "ok" });
  const tell = (id: number, unique_id: string, is_outgoing: boolean) =>
    library.push({
      "@type": "updateCall",
      call: { "@type": "call", id, unique_id, user_id: 7, is_outgoing, is_video: true, state: pending },
    });
  await calls.startCall(7, { isVideo: given.isVideo });
  tell(5, "0", true);
  tell(9, given.theirs, false);
  expect(discarded()).toEqual([]);
  tell(5, "20", true);
  await vi.waitFor(() => expect(engine.openDevices.mock.calls).toEqual(given.devices));
  expect([calls.call?.id, discarded()]).toEqual([given.kept, [given.gone]]);
});

it.each([
  [{ code: 406, message: "CALL_PROTOCOL_COMPAT_LAYER_INVALID" }, "callOtherApp"],
  [{ code: 400, message: "PARTICIPANT_VERSION_OUTDATED" }, "callOtherApp"],
  [{ code: 403, message: "USER_PRIVACY_RESTRICTED" }, "callNotAllowed"],
  [{ code: 4005000, message: "Call timeout" }, "callNoAnswer"],
  [{ code: 400, message: "CALL_ALREADY_DECLINED" }, "callNotConnected"],
  [{ code: 400, message: "CALL_PEER_INVALID" }, "Telegram refused it"],
])("says why a call is over: %o", async (reason, text) => {
  const { calls, engine, tell, library } = await prepare();
  const error: error = { "@type": "error", ...reason };
  tell(1, pending);
  // The library tells it twice.
  for (const _ of [1, 2]) tell(1, { "@type": "callStateError", error });
  expect([calls.call?.phase, calls.errorText, engine.stop.mock.calls.length]).toEqual(["ending", text, 1]);
  library.answer("createCall", error);
  await calls.startCall(7, { isVideo: false });
  expect([calls.call?.phase, calls.errorText]).toEqual(["ending", text]);
  calls.end();
  expect(calls.call).toBeNull();
});

it("ends with its account: no microphone stays open for a call that can't be seen", async () => {
  const { client, calls, engine, tell, library } = await prepare();
  tell(1, pending);
  client.setActive(client.addSlot());
  expect([calls.call, engine.stop.mock.calls.length]).toEqual([null, 1]);
  expect(library.sentTo(1, "discardCall")).toHaveLength(1);
});

it("tells nothing of a caller to whoever has the decoy PIN", async () => {
  const { calls, lock, tell, discarded } = await prepare();
  lock.isDecoy = true;
  tell(1, pending);
  expect([calls.call, discarded()]).toEqual([null, []]);
});
