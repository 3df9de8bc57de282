import type { AuthorizationState } from "../../protocol/generated/td.ts";
import { handle, type TdHandlers } from "../tdlib/TdHandlers.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import type { AuthStep } from "./AuthStep.ts";
import { authCodeInfo, emailCodeInfo } from "./authCodeInfo.ts";

const steps: TdHandlers<AuthorizationState, AuthStep> = {
  authorizationStateWaitPhoneNumber: () => ({ kind: "waitPhoneNumber" }),
  authorizationStateWaitOtherDeviceConfirmation: (state) => ({
    kind: "waitQrCode",
    link: TdJson.str(state, "link") ?? "",
  }),
  authorizationStateWaitCode: (state) => ({
    kind: "waitCode",
    info: authCodeInfo(TdJson.obj(state, "code_info")),
  }),
  authorizationStateWaitEmailAddress: () => ({ kind: "waitEmailAddress" }),
  authorizationStateWaitEmailCode: (state) => ({
    kind: "waitCode",
    info: emailCodeInfo(TdJson.obj(state, "code_info")),
  }),
  authorizationStateWaitPassword: (state) => ({
    kind: "waitPassword",
    hint: TdJson.str(state, "password_hint") ?? "",
  }),
  authorizationStateWaitRegistration: () => ({ kind: "waitRegistration" }),
  authorizationStateWaitPremiumPurchase: () => ({ kind: "waitPremiumPurchase" }),
  authorizationStateReady: () => ({ kind: "ready" }),
  authorizationStateLoggingOut: () => ({ kind: "loggingOut" }),
  authorizationStateClosed: () => ({ kind: "closed" }),
};

/** The step that one of TDLib's authorization states stands for; null for those that show nothing new. */
export function authStepOf(state: AuthorizationState): AuthStep | null {
  return handle(steps, state) ?? null;
}
