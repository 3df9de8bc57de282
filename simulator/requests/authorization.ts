/*
 * Answers the requests that take an account from its parameters to a signed-in user, and those
 * that end its session. Setting the parameters starts `openDirectory`; the steps after it go to
 * the account's `SignIn`, which must exist by then. Steps that return a promise are awaited, so
 * `ok` follows only when they have succeeded.
 */
import type { Account } from "../Account.ts";
import { local, ok, refuse, server, UnexpectedCall } from "../core/requests.ts";
import type { SignIn } from "../signIn/SignIn.ts";
import { leave, openDirectory, shut } from "../signIn/session.ts";

/**
 * Throws `UnexpectedCall` when the account has no sign-in under way, so the handlers below need no
 * check of their own.
 */
function signInOf(account: Account): SignIn {
  if (!account.signIn) throw new UnexpectedCall();
  return account.signIn;
}

export const authorizationRequests = {
  ...local({
    getAuthorizationState: (account) => account.state,

    setTdlibParameters(account, parameters) {
      // Parameters are accepted once; since the refusals come before the assignment, a call with a
      // missing `api_id` or `api_hash` can be repeated.
      if (account.parameters) refuse(400, "Unexpected setTdlibParameters");
      if (!parameters.api_id || !parameters.api_hash) refuse(400, "Valid api_id must be provided");
      account.parameters = parameters;
      // TDLib answers before it reports the next state.
      queueMicrotask(() => void openDirectory(account));
      return ok;
    },

    requestQrCodeAuthentication(account) {
      signInOf(account).showLink();
      return ok;
    },

    close(account) {
      // The microtask lets `ok` be returned before shutting down begins, and the answer doesn't
      // wait for `shut` to finish.
      queueMicrotask(() => void shut(account));
      return ok;
    },

    logOut(account) {
      queueMicrotask(() => void leave(account));
      return ok;
    },

    destroy(account) {
      queueMicrotask(() => void leave(account));
      return ok;
    },
  }),

  ...server({
    setAuthenticationPhoneNumber(account, { phone_number }) {
      signInOf(account).setPhone(phone_number);
      return ok;
    },
    resendAuthenticationCode(account) {
      signInOf(account).resend();
      return ok;
    },
    async checkAuthenticationCode(account, { code }) {
      await signInOf(account).checkCode(code);
      return ok;
    },
    setAuthenticationEmailAddress(account, { email_address }) {
      signInOf(account).setEmail(email_address);
      return ok;
    },
    async checkAuthenticationEmailCode(account, { code }) {
      // Sign-in by a token of another kind is refused before `checkEmailCode`, which gets the bare
      // code.
      if (code?.["@type"] !== "emailAddressAuthenticationCode") refuse(400, "Only codes are accepted here");
      await signInOf(account).checkEmailCode(code.code);
      return ok;
    },
    async checkAuthenticationPassword(account, { password }) {
      await signInOf(account).checkPassword(password);
      return ok;
    },
    async registerUser(account, { first_name, last_name }) {
      await signInOf(account).register(first_name, last_name);
      return ok;
    },
  }),
};
