/*
 * Opens mini apps from buttons, keyboards and usernames. The public methods give `open` a name and
 * a preparation, which asks for the user's consent where needed and returns the launch arguments,
 * or null when they decline. `open` then pushes the page, provided that the account is still
 * active and the user's place still holds. The address isn't asked for here: the page calls the
 * `ask` closure when it starts, and again for each retry. If the page closes with an address, the
 * user is offered to open that outside of the program.
 */
import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { appNavigator } from "../navigation/Navigator.ts";
import type { Platform } from "../platform/Platform.ts";
import { remember } from "../platform/remember.ts";
import { TDParse } from "../records/TDParse.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { TdError } from "../tdlib/TdError.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import type { ThemeController } from "../theme/ThemeController.ts";
import type { MiniAppLaunchArgs } from "./MiniAppLaunchArgs.ts";
import { miniAppOpenParameters, plainOpenParameters } from "./miniAppTheme.ts";

interface LauncherServices {
  readonly platform: Pick<Platform, "openExternal">;
  readonly theme: ThemeController;
  /** The account that the user sees. */
  readonly account: () => TdAccount;
}

interface BotInChat {
  readonly botUserId: number;
  /** 0 when it isn't opened from a chat. */
  readonly chatId: number;
  readonly title: string;
}

/**
 * Null means that the user said no: `open` then ends quietly, while a thrown error is shown.
 */
type Prepare = (td: TdAccount) => Promise<MiniAppLaunchArgs | null>;

/**
 * The one way to open mini apps, whatever leads to them. They cover the whole window: a page that moved when the
 * layout changes would begin anew, and lose what the user did in it.
 */
export class MiniAppLauncher {
  /** What is about to open: further clicks on it change nothing. */
  private readonly starting = new Set<string>();

  constructor(private readonly services: LauncherServices) {}

  /** From a button below a message, or from the bot's menu. */
  openFromButton({ botUserId, chatId, title }: BotInChat, url: string): Promise<void> {
    // The address is part of the name, so two different buttons of one bot don't block each other.
    return this.open(`${botUserId} ${url}`, async (td) => {
      if (!(await maySeeUser(td, botUserId))) return null;
      // The default is worked out at each call, so a retry takes the parameters of that moment.
      const ask = async (parameters = this.parameters) => {
        const answer = await td.query({
          "@type": "openWebApp",
          chat_id: chatId,
          bot_user_id: botUserId,
          url,
          parameters,
        });
        return { url: answer.url, launchId: answer.launch_id };
      };
      // When the first request fails, for whatever reason, a second one goes out with the plain
      // parameters; only the failure of that one reaches the page. Without `answersAs`, a text
      // from the mini app isn't sent to the bot and merely closes the page.
      return { td, botUserId, title, ask: () => ask().catch(() => ask(plainOpenParameters)) };
    });
  }

  /** From the keyboard that a bot shows in place of the user's own. */
  openFromReplyKeyboard(botUserId: number, buttonText: string, url: string): Promise<void> {
    return this.open(`${botUserId} ${url}`, async (td) => {
      if (!(await maySeeUser(td, botUserId))) return null;
      const ask = async () => {
        const { parameters } = this;
        // No launch id comes with this address, so the mini app has no launch to close when it
        // ends.
        return { url: await td.query({ "@type": "getWebAppUrl", bot_user_id: botUserId, url, parameters }) };
      };
      return { td, botUserId, title: buttonText, ask, answersAs: buttonText };
    });
  }

  /** The one mini app that a bot is known for. */
  openMain(bot: BotInChat, startParameter = ""): Promise<void> {
    return this.open(`${bot.botUserId}`, (td) => this.prepareMain(td, bot, startParameter));
  }

  openMainOf(username: string, startParameter: string): Promise<void> {
    return this.open(username, async (td) => {
      const botUserId = await findBot(td, username);
      return this.prepareMain(td, { botUserId, chatId: 0, title: username }, startParameter);
    });
  }

  /** One of several mini apps of a bot. */
  openNamed(username: string, shortName: string, startParameter: string): Promise<void> {
    return this.open(`${username}/${shortName}`, async (td) => {
      const botUserId = await findBot(td, username);
      const bot = { bot_user_id: botUserId, web_app_short_name: shortName };
      const { web_app, request_write_access } = await td.query({ "@type": "searchWebApp", ...bot });
      // The question about write access takes the place of the usual one. Its answer isn't
      // remembered, so it comes up at each opening, and `allow_write_access` is sent as true only
      // after a yes.
      const mayOpen = request_write_access ? await allowsMessages(td) : await maySeeUser(td, botUserId);
      if (!mayOpen) return null;
      const ask = async () => ({
        url: await td.query({
          "@type": "getWebAppLinkUrl",
          ...bot,
          chat_id: 0,
          start_parameter: startParameter,
          allow_write_access: request_write_access,
          parameters: this.parameters,
        }),
      });
      return { td, botUserId, title: TDParse.plainName(web_app.title) || shortName, ask, answersAs: "" };
    });
  }

  private get parameters() {
    return miniAppOpenParameters(this.services.theme);
  }

  private async prepareMain(td: TdAccount, bot: BotInChat, start_parameter: string) {
    const { botUserId, chatId, title } = bot;
    // Stops before the user is asked about a bot that can't exist.
    if (botUserId <= 0) throw new TdError(404, "User not found");
    if (!(await maySeeUser(td, botUserId))) return null;
    const ask = async () => {
      const ids = { chat_id: chatId, bot_user_id: botUserId };
      const { parameters } = this;
      return td.query({ "@type": "getMainWebApp", ...ids, start_parameter, parameters });
    };
    // Empty, but not absent: with undefined, `sendData` would close the mini app without sending
    // its text.
    return { td, botUserId, title, ask, answersAs: "" };
  }

  private async open(name: string, prepare: Prepare): Promise<void> {
    if (this.starting.has(name)) return;
    // Taken before the first wait, so the launch belongs to the account that was clicked in, even
    // if the user switches meanwhile.
    const td = this.services.account();
    let closed: Promise<string | undefined> | undefined;
    this.starting.add(name);
    const isStillHere = appNavigator.markPlace();
    try {
      const launch = await prepare(td);
      if (launch && td.isActive && isStillHere()) closed = appNavigator.push("miniApp", { launch }, "dialog");
    } catch (error) {
      // The failure of an account that is no longer active is dropped, as its user has moved on.
      if (td.isActive) showFailure(error, "miniAppOpenFailed");
    } finally {
      this.starting.delete(name);
    }
    // Waiting happens after the `finally`, because the page may stay open for long: inside the
    // `try`, the name would stay taken until it closes. The result is undefined when nothing was
    // pushed or the page closed without an address.
    const address = await closed;
    if (address !== undefined) await this.offerBrowser(address);
  }

  /** Its address says who the user is, and signs it: that leaves the program only with their consent. */
  private async offerBrowser(address: string): Promise<void> {
    const isWanted = await confirmDialog({
      title: "miniAppOpenInBrowserTitle",
      message: "miniAppOpenInBrowserMessage",
      confirmText: "miniAppOpen",
      asker: "other",
    });
    if (!isWanted) return;
    await this.services.platform.openExternal(address).catch(() => showToast("miniAppOpenFailed"));
  }
}

async function maySeeUser(td: TdAccount, botUserId: number): Promise<boolean> {
  const { preferences } = td;
  const key = `miniAppAllowed.${botUserId}`;
  // A yes is kept in the account's own preferences for each bot, for example under
  // `miniAppAllowed.42` for bot 42. A no isn't stored, so the next opening asks again.
  if (preferences.getBool(key)) return true;
  const isAllowed = await confirmDialog({
    title: "miniAppAllowTitle",
    message: "miniAppAllowMessage",
    owner: td,
    confirmText: "miniAppAllowConfirm",
    asker: "other",
  });
  if (isAllowed) remember(preferences, key, true);
  return isAllowed;
}

const allowsMessages = (owner: TdAccount) =>
  confirmDialog({
    title: "miniAppWriteAccessTitle",
    message: "miniAppWriteAccessMessage",
    owner,
    confirmText: "miniAppAllowConfirm",
    asker: "other",
  });

async function findBot(td: TdAccount, username: string): Promise<number> {
  const { type } = await td.query({ "@type": "searchPublicChat", username });
  const user_id = TdJson.integer(type, "user_id") ?? 0;
  const user = await td.query({ "@type": "getUser", user_id });
  // A username can also belong to a person, so the user is looked up and only a bot gets through.
  if (user.type["@type"] !== "userTypeBot") throw new TdError(404, "User not found");
  return user_id;
}
