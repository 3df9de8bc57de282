import { expect, it } from "vitest";
import { TdError } from "../../tdlib/TdError.ts";
import { appOverlay } from "./Overlay.ts";
import { showFailure } from "./showFailure.ts";

it("says what was refused, and nothing of what an account gives up that was logged out", () => {
  const told = () => appOverlay.toasts.map(({ text }) => text);
  const before = told();
  for (const error of [
    new TdError(401, "SESSION_REVOKED"),
    new TdError(401, "Unauthorized"),
    new TdError(500, "Request aborted"),
  ])
    showFailure(error);
  expect(told()).toEqual(before);
  showFailure(new TdError(400, "PEER_FLOOD"));
  expect(told()).toEqual([...before, "Action failed: Telegram has limited your account. Ask @SpamBot why"]);
});
