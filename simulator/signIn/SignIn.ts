/*
 * Leads an account through Telegram's authorization states until `finish` signs it in. A phone
 * number, typed or confirmed by link, picks the rules that decide which steps come. Each check
 * compares the input with a fixed code and then calls `next`, which shows the next step or
 * finishes. The account's state says which step is current, and `expect` turns away calls that
 * don't fit it. Only the number, its rules, the steps already shown and the link with its timers
 * are kept here.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { refuse, UnexpectedCall } from "../core/requests.ts";
import { codes, firstPhone, type TestNumber, testNumber } from "./testNumbers.ts";

const linkLifetime = 30_000;
const defaultDelivery: td.AuthenticationCodeType = {
  "@type": "authenticationCodeTypeSms",
  length: codes.digits.length,
};

/** The way from a phone number, or a scanned code, to a signed-in account. */
export class SignIn {
  private phone = "";
  private rules: TestNumber = {};
  /**
   * Steps from `rules.asks` that have been shown, so that `next` doesn't show them twice.
   */
  private asked = new Set<string>();
  /**
   * Cancels the timer that will replace the link.
   */
  private renewal: (() => void) | null = null;
  /**
   * Cancels the timer that will confirm the link.
   */
  private stopConfirmation: (() => void) | null = null;
  link = "";

  constructor(
    private readonly account: Account,
    private readonly finish: (phone: string, name?: readonly [first: string, last: string]) => Promise<void>,
  ) {}

  private begin(phone: string): void {
    this.phone = phone;
    this.rules = testNumber(phone);
    // Otherwise a second number would skip the steps that were shown for the first.
    this.asked.clear();
  }

  setPhone(text: string): void {
    // Later steps are allowed too, so that the user can go back and give another number. While a
    // link is shown, the call is turned away.
    this.expect(
      "authorizationStateWaitPhoneNumber",
      "authorizationStateWaitCode",
      "authorizationStateWaitPassword",
      "authorizationStateWaitRegistration",
      "authorizationStateWaitEmailAddress",
      "authorizationStateWaitEmailCode",
      "authorizationStateWaitPremiumPurchase",
    );
    // Keeps the digits only: "+49 (30) 12" becomes "493012".
    const phone = text.replace(/\D/g, "");
    const rules = testNumber(phone);
    // Thrown before `begin`, so a refused number leaves the former number, its rules and the state
    // as they were.
    if (rules.refusal) throw rules.refusal;
    this.begin(phone);
    if (rules.asksPremium) {
      this.account.setState({
        "@type": "authorizationStateWaitPremiumPurchase",
        store_product_id: "org.telegram.telegramPremium.oneWeek.auth",
        premium_day_count: 7,
        support_email_address: "sms@example.org",
        support_email_subject: `Login code for +${phone}`,
      });
    } else if (rules.email === "address") {
      this.account.setState({
        "@type": "authorizationStateWaitEmailAddress",
        allow_apple_id: false,
        allow_google_id: false,
      });
    } else if (rules.email === "code") this.waitEmailCode("m***a@example.org");
    else this.waitCode(rules.delivery ?? defaultDelivery);
  }

  private waitCode(type: td.AuthenticationCodeType): void {
    // A code sent as a Telegram message can be followed by an SMS at once, and any other code by a
    // call after 60 seconds.
    const byMessage = type["@type"] === "authenticationCodeTypeTelegramMessage";
    this.account.setState({
      "@type": "authorizationStateWaitCode",
      code_info: {
        "@type": "authenticationCodeInfo",
        phone_number: this.phone,
        type,
        next_type: byMessage
          ? defaultDelivery
          : { "@type": "authenticationCodeTypeCall", length: codes.digits.length },
        timeout: byMessage ? 0 : 60,
      },
    });
  }

  resend(): void {
    // Each resend takes the `next_type` of the state before: from a Telegram message to an SMS,
    // from there to a call, and from a call to another one.
    const { state } = this.account;
    if (state["@type"] === "authorizationStateWaitEmailCode") this.account.setState(state);
    else if (state["@type"] === "authorizationStateWaitCode")
      this.waitCode(state.code_info.next_type ?? defaultDelivery);
    else refuse(400, "Can't resend code");
  }

  async checkCode(code: string): Promise<void> {
    this.expect("authorizationStateWaitCode");
    const type = (this.rules.delivery ?? defaultDelivery)["@type"];
    const right =
      type === "authenticationCodeTypeSmsWord"
        ? codes.word
        : type === "authenticationCodeTypeSmsPhrase"
          ? codes.phrase
          : codes.digits;
    // The input is put in lower case but `right` isn't, so the word and the phrase in `codes` have
    // to be in lower case.
    if (code.trim().toLowerCase() !== right) refuse(400, "PHONE_CODE_INVALID");
    await this.next();
  }

  setEmail(address: string): void {
    this.expect("authorizationStateWaitEmailAddress");
    if (!/^[^@\s]+@[^@\s]+\.[^@\s]+$/.test(address)) refuse(400, "EMAIL_INVALID");
    this.waitEmailCode(address.replace(/^(.).*(.)@/, "$1***$2@"));
  }

  /**
   * `setPhone` comes here directly for numbers whose address is known already; others give it
   * through `setEmail` first.
   */
  private waitEmailCode(pattern: string): void {
    this.account.setState({
      "@type": "authorizationStateWaitEmailCode",
      allow_apple_id: false,
      allow_google_id: false,
      code_info: {
        "@type": "emailAddressAuthenticationCodeInfo",
        email_address_pattern: pattern,
        length: codes.email.length,
      },
    });
  }

  async checkEmailCode(code: string): Promise<void> {
    this.expect("authorizationStateWaitEmailCode");
    if (code !== codes.email) refuse(400, "EMAIL_CODE_INVALID");
    await this.next();
  }

  async checkPassword(password: string): Promise<void> {
    this.expect("authorizationStateWaitPassword");
    if (password !== codes.password) refuse(400, "PASSWORD_HASH_INVALID");
    await this.next();
  }

  async register(first: string, last: string): Promise<void> {
    this.expect("authorizationStateWaitRegistration");
    if (first.trim() === "") refuse(400, "First name must be non-empty");
    // Goes straight to `finish` and not through `next`, so a step listed after the registration in
    // `asks` wouldn't be shown.
    await this.finish(this.phone, [first.trim(), last.trim()]);
  }

  private async next(): Promise<void> {
    // With only "password" in `asks`, the first call shows that step and the second one finishes.
    // Without `asks` the first call finishes.
    const step = this.rules.asks?.find((name) => !this.asked.has(name));
    if (!step) return this.finish(this.phone);
    // Noted when it is shown, not when it is passed. A wrong password never gets to `next`, so the
    // state stays and the user can try again.
    this.asked.add(step);
    if (step === "password") {
      this.account.setState({
        "@type": "authorizationStateWaitPassword",
        password_hint: "It shows ships the way",
        has_recovery_email_address: true,
        has_passport_data: false,
        recovery_email_address_pattern: "",
      });
      return;
    }
    // Any step other than the password is taken for the registration.
    const text = "Be kind to people, and don't send them anything they didn't ask for.";
    this.account.setState({
      "@type": "authorizationStateWaitRegistration",
      terms_of_service: {
        "@type": "termsOfService",
        text: { "@type": "formattedText", text, entities: [] },
        min_user_age: 16,
        show_popup: false,
      },
    });
  }

  /** Shows a link that another signed-in device can confirm; it is replaced when it gets old. */
  showLink(): void {
    this.expect(
      "authorizationStateWaitPhoneNumber",
      "authorizationStateWaitCode",
      "authorizationStateWaitEmailAddress",
      "authorizationStateWaitEmailCode",
      "authorizationStateWaitPassword",
      "authorizationStateWaitRegistration",
      "authorizationStateWaitPremiumPurchase",
    );
    this.renewLink(1);
    const { confirmsLinkAfter } = this.account.options;
    // Plays the other device when the option is set. Compared with undefined, so that 0 counts as
    // a time too.
    if (confirmsLinkAfter !== undefined)
      this.stopConfirmation = this.account.host.scheduler.after(
        confirmsLinkAfter,
        () => void this.confirm(firstPhone),
      );
  }

  private renewLink(round: number): void {
    // Client, round and time go into the token, so a renewed link differs from the one before.
    const token = btoa(`client ${this.account.clientId}, link ${round}, ${this.account.now()}`);
    this.link = `tg://login?token=${token.replace(/=+$/, "")}`;
    this.account.setState({ "@type": "authorizationStateWaitOtherDeviceConfirmation", link: this.link });
    // Each round plans the next one, so links are replaced every 30 seconds until `stopLink`
    // cancels the timer.
    this.renewal = this.account.host.scheduler.after(linkLifetime, () => this.renewLink(round + 1));
  }

  private stopLink(): void {
    // Both timers have to go. A renewal after the confirmation would take the account back to
    // showing a link.
    this.stopConfirmation?.();
    this.renewal?.();
    this.renewal = null;
    this.link = "";
  }

  /** Another device of this person scanned the link. */
  async confirm(phone: string): Promise<void> {
    this.stopLink();
    this.begin(phone);
    // Whoever confirms on another device has an account, so there is nothing to register, but a
    // password is still asked for. This has to follow `begin`, which empties the set.
    this.asked.add("registration");
    await this.next();
  }

  end(): void {
    // Leaves no timer that could still change the account's state.
    this.stopLink();
  }

  /**
   * Called before anything is changed, so a call at the wrong step has no effect.
   */
  private expect(...states: td.AuthorizationState["@type"][]): void {
    if (!states.includes(this.account.state["@type"])) throw new UnexpectedCall();
  }
}
