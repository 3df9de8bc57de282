import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { formatNumber } from "../../../l10n/formats.ts";
import { type L10n, useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import { TDParse } from "../../../records/TDParse.ts";
import text from "../../../theme/text.module.css";
import type { AuthCodeDeliveryMethod, AuthCodeInfo } from "../../AuthStep.ts";
import type { LoginViewState } from "../LoginViewState.ts";
import { cleanCode, expectedCodeLength } from "./codeEntry.ts";
import { InputField } from "./InputField.tsx";
import { PrimaryButton } from "./PrimaryButton.tsx";
import { Prompt } from "./Prompt.tsx";
import steps from "./steps.module.css";
import { VerificationCodeInput } from "./VerificationCodeInput.tsx";

const promptKeys = {
  telegramMessage: "loginCodeSentToTelegramDevices",
  sms: "loginCodeSentBySms",
  call: "loginCodeSentByPhoneCall",
  flashCall: "loginCodeSentByFlashCall",
  missedCall: "loginCodeSentByMissedCall",
  fragment: "loginCodeSentByFragment",
  firebase: "loginCodeSentByFirebase",
  email: "loginCodeSentByEmail",
  unknown: "loginCodeSentFallback",
} as const satisfies Record<AuthCodeDeliveryMethod, string>;

function promptText(info: AuthCodeInfo, { t }: L10n): string {
  return t(promptKeys[info.method], {
    // A number stays on one line.
    value1: shownNumber(info).replaceAll(" ", "\u00a0"),
    value2: expectedCodeLength(info),
  });
}

/** The caller's, when the call itself brings the code; else the one that the code went to. */
function shownNumber({ method, pattern, phoneNumberPrefix, phoneNumber }: AuthCodeInfo): string {
  if (method === "flashCall") return pattern ?? "";
  if (method === "missedCall") return phoneNumberPrefix ?? "";
  return TDParse.formatPhone(phoneNumber ?? "");
}

export function CodeStep({ login, info }: { login: LoginViewState; info: AuthCodeInfo }) {
  const l10n = useL10n();
  const { auth } = useModels();
  const code = useSelector(login, (state) => state.fields.code);
  const isBusy = useSelector(auth, (model) => model.busy);
  const isFetched = useSelector(auth, (model) => model.fetchingReviewCode);
  const length = expectedCodeLength(info);
  const enter = (value: string) => login.setCode(cleanCode(value, info));
  return (
    <>
      <Prompt>{promptText(info, l10n)}</Prompt>
      {isFetched ? (
        <div className={steps.notice}>
          <ProgressRing size={28} />
        </div>
      ) : (
        <>
          {length > 0 ? (
            <VerificationCodeInput
              code={code}
              length={length}
              isNumeric={info.numericOnly}
              isEnabled={!isBusy}
              onChange={enter}
            />
          ) : (
            <InputField
              icon="key"
              hint="loginVerificationCode"
              inputMode={info.numericOnly ? "numeric" : "text"}
              autoComplete="one-time-code"
              autoFocus
              value={code}
              onChange={enter}
            />
          )}
          <PrimaryButton title="loginSubmit" isValid={code !== ""} onTap={() => void auth.submitCode(code)} />
          <ResendButton login={login} isBusy={isBusy} />
        </>
      )}
    </>
  );
}

const inSeconds = { style: "unit", unit: "second", unitDisplay: "narrow" } as const;

function ResendButton({ login, isBusy }: { login: LoginViewState; isBusy: boolean }) {
  const { l10n } = useL10n();
  const seconds = useSelector(login.countdown, (countdown) => countdown.remaining);
  return (
    <Pressable
      className={classNames(steps.textButton, text.callout)}
      disabled={seconds > 0 || isBusy}
      onTap={() => login.resendCode()}
    >
      {l10n("loginResendVerificationCode")}
      {seconds > 0 && ` (${formatNumber(seconds, inSeconds)})`}
    </Pressable>
  );
}
