/*
 * Forms for the login steps that ask for a password, a name or an email address. What is typed
 * goes through `login.set` into the shared `fields` and comes back through `useSelector`, so the
 * text lives in the login state and not in the component. The button hands the current values to
 * `auth`, which does the actual step.
 */
import { useSelector } from "../../../base/useSelector.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import type { LoginViewState } from "../LoginViewState.ts";
import { InputField } from "./InputField.tsx";
import { PrimaryButton } from "./PrimaryButton.tsx";
import { Prompt } from "./Prompt.tsx";

/**
 * An empty `hint` means that there is none, and the prompt is left out. The password is passed on
 * exactly as typed, since spaces may belong to it.
 */
export function PasswordStep({ login, hint }: { login: LoginViewState; hint: string }) {
  const { t } = useL10n();
  const { auth } = useModels();
  const { password } = useSelector(login, (state) => state.fields);
  return (
    <>
      {hint !== "" && <Prompt>{t("loginPasswordHint", { value1: hint })}</Prompt>}
      <InputField
        key="password"
        icon="password"
        hint="loginTwoStepPassword"
        isSecret
        autoFocus
        value={password}
        onChange={(value) => login.set({ password: value })}
      />
      <PrimaryButton
        title="loginVerify"
        isValid={password !== ""}
        onTap={() => void auth.submitPassword(password)}
      />
    </>
  );
}

/**
 * Only the first name is required; an empty last name goes to `register` as an empty string.
 */
export function RegistrationStep({ login }: { login: LoginViewState }) {
  const { l10n } = useL10n();
  const { auth } = useModels();
  const { firstName, lastName } = useSelector(login, (state) => state.fields);
  return (
    <>
      <Prompt>{l10n("loginNewAccountNicknamePrompt")}</Prompt>
      <InputField
        icon="personSolid"
        hint="loginFirstName"
        autoFocus
        value={firstName}
        onChange={(value) => login.set({ firstName: value })}
      />
      <InputField
        icon="person"
        hint="loginLastNameOptional"
        value={lastName}
        onChange={(value) => login.set({ lastName: value })}
      />
      <PrimaryButton
        title="loginCompleteRegistration"
        isValid={firstName !== ""}
        onTap={() => void auth.register(firstName, lastName)}
      />
    </>
  );
}

/**
 * Trimming serves only the check that enables the button, so three spaces leave it off;
 * `submitEmailAddress` gets the text as typed.
 */
export function EmailAddressStep({ login }: { login: LoginViewState }) {
  const { l10n } = useL10n();
  const { auth } = useModels();
  const { email } = useSelector(login, (state) => state.fields);
  return (
    <>
      <Prompt>{l10n("loginEmailAddressPrompt")}</Prompt>
      <InputField
        icon="atSign"
        type="email"
        autoFocus
        hint="loginEmailAddress"
        value={email}
        onChange={(value) => login.set({ email: value })}
      />
      <PrimaryButton
        title="loginGetVerificationCode"
        isValid={email.trim() !== ""}
        onTap={() => void auth.submitEmailAddress(email)}
      />
    </>
  );
}
