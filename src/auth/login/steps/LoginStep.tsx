import { useSelector } from "../../../base/useSelector.ts";
import { useModels } from "../../../models/useModels.ts";
import type { LoginViewState } from "../LoginViewState.ts";
import { CodeStep } from "./CodeStep.tsx";
import { CredentialsNotice, FreshSessionWaiting, PremiumNotice } from "./notices.tsx";
import { PhoneStep } from "./PhoneStep.tsx";
import { QrCodeStep } from "./QrCodeStep.tsx";
import { EmailAddressStep, PasswordStep, RegistrationStep } from "./textSteps.tsx";

/** What Telegram waits for. Steps that come and go by themselves leave phone entry in place. */
export function LoginStep({ login }: { login: LoginViewState }) {
  const step = useSelector(login, (state) => state.shownStep);
  const isReplacingSession = useSelector(useModels().accounts, (accounts) => accounts.isReplacingSession);
  switch (step.kind) {
    case "waitCode":
      return <CodeStep login={login} info={step.info} />;
    case "waitEmailAddress":
      return <EmailAddressStep login={login} />;
    case "waitPassword":
      return <PasswordStep login={login} hint={step.hint} />;
    case "waitRegistration":
      return <RegistrationStep login={login} />;
    case "waitQrCode":
      return isReplacingSession ? <FreshSessionWaiting /> : <QrCodeStep login={login} link={step.link} />;
    case "waitPremiumPurchase":
      return <PremiumNotice login={login} />;
    case "missingCredentials":
      return <CredentialsNotice login={login} />;
    default:
      return <PhoneStep login={login} />;
  }
}
