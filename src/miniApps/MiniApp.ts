import type { webAppUrl } from "../../protocol/generated/td.ts";
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { DisposableStore } from "../base/Disposable.ts";
import { FrameTask } from "../base/FrameTask.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { Platform } from "../platform/Platform.ts";
import { ServiceFailure } from "../platform/WebServices.ts";
import type { ThemeController } from "../theme/ThemeController.ts";
import { hasLastingStorage } from "./hasLastingStorage.ts";
import { linkOfEvent } from "./linkOfEvent.ts";
import { type MainButton, parseMainButton } from "./MainButton.ts";
import { MiniAppFrame } from "./MiniAppFrame.ts";
import type { MiniAppLaunchArgs } from "./MiniAppLaunchArgs.ts";
import { miniAppThemeParamsJs } from "./miniAppTheme.ts";
import type { MiniAppEvent } from "./parseMiniAppBridgeMessage.ts";

interface Surroundings {
  readonly platform: Pick<Platform, "channels" | "preferences">;
  readonly theme: ThemeController;
  /** Of the heading that names it. */
  readonly titleId: string;
  readonly openLink: (link: string) => Promise<void>;
  /** With the address when the page must be opened somewhere else. */
  readonly close: (address?: string) => void;
}

/** What the user means by a tap. Of everything else only the newest counts. */
const singleEvents: ReadonlySet<string> = new Set([
  "web_app_close",
  "web_app_data_send",
  "web_app_open_link",
  "web_app_open_tg_link",
]);

/** A mini app while it is open: what it has set up around itself, and what it and the program tell each other. */
export class MiniApp extends ChangeNotifier {
  state: "loading" | "shown" | "failed" = "loading";
  /** Why, when Telegram has refused. */
  failure: unknown;
  hasBackButton = false;
  mainButton: MainButton | null = null;
  /** Something in it would be lost. */
  asksBeforeClosing = false;
  private run = new DisposableStore();
  private frame: MiniAppFrame | null = null;
  /** Something that a tap allowed is under way. */
  private acting: MiniAppFrame | null = null;

  constructor(
    readonly launch: MiniAppLaunchArgs,
    private readonly around: Surroundings,
  ) {
    super();
  }

  get title(): string {
    return this.launch.title || AppStrings.t("miniAppTitle");
  }

  /** Begins, or begins anew, inside the given element. */
  async start(holder: Element): Promise<void> {
    this.end();
    const run = new DisposableStore();
    this.run = run;
    this.set({ state: "loading", failure: undefined });
    try {
      const { url, launchId } = await this.launch.ask();
      if (launchId !== undefined) run.addCallback(() => this.closeLaunch(launchId));
      if (run.isDisposed) return;
      await this.show(url, holder, run);
    } catch (error) {
      if (run.isDisposed) return;
      this.stop();
      this.set({ failure: error });
    }
  }

  private async show(url: webAppUrl, holder: Element, run: DisposableStore): Promise<void> {
    if (!URL.canParse(url.url)) throw new ServiceFailure("unreadable", "There is no address");
    const isLoaded = new Promise<void>((onLoad) => this.openFrame(url, holder, run, onLoad));
    const { channels } = this.around.platform;
    const answer = await channels["zelk/mini_apps"].check(url.url);
    // Whoever speaks is there, whatever the host was told.
    if (run.isDisposed || this.state === "shown") return;
    if (answer === "refused") return this.around.close(url.url);
    if (answer === "unreachable") throw new ServiceFailure(answer, "The app's server doesn't answer");
    await isLoaded;
    if (!run.isDisposed) this.set({ state: "shown" });
  }

  private openFrame(url: webAppUrl, holder: Element, run: DisposableStore, onLoad: () => void): void {
    // However much it says, the program does each thing at most once for a picture on the screen.
    const waiting = new Map<string, MiniAppEvent>();
    const answering = new FrameTask(() => {
      for (const event of waiting.values()) void this.answer(event);
      waiting.clear();
    });
    run.add(answering);
    const onEvent = (event: MiniAppEvent) => {
      if (this.state === "loading") this.set({ state: "shown" });
      if (singleEvents.has(event.type)) return void this.answer(event);
      waiting.delete(event.type);
      waiting.set(event.type, event);
      answering.schedule();
    };
    const isLasting = hasLastingStorage(this.launch.td, this.around.platform.preferences);
    const frame = new MiniAppFrame(holder, url, this.around.titleId, isLasting, {
      onLoad,
      onEvent,
      onHarm: () => this.stop(),
    });
    this.frame = run.add(frame);
  }

  pressMainButton(): void {
    this.press("main_button_pressed");
  }

  pressBackButton(): void {
    this.press("back_button_pressed");
  }

  private press(event: string): void {
    this.frame?.gate.lendTap();
    this.frame?.send(event);
  }

  tellTheme(): void {
    this.frame?.send("theme_changed", { theme_params: miniAppThemeParamsJs(this.around.theme) });
  }

  tellViewport(): void {
    const height = this.frame?.height;
    this.frame?.send("viewport_changed", { height, is_state_stable: true, is_expanded: true });
  }

  /** Header and main button stand around the frame, so nothing of the screen's edges reaches into it. */
  private tellSafeArea(): void {
    const insets = { top: 0, bottom: 0, left: 0, right: 0 };
    this.frame?.send("safe_area_changed", insets);
    this.frame?.send("content_safe_area_changed", insets);
  }

  /** Ends the mini app and leaves its page, where the user can open it again. */
  stop(): void {
    this.end();
    this.set({ state: "failed", failure: undefined });
  }

  override dispose(): void {
    this.end();
    super.dispose();
  }

  private async answer(event: MiniAppEvent): Promise<void> {
    const { type, fields } = event;
    switch (type) {
      case "web_app_ready":
        this.tellTheme();
        this.tellViewport();
        this.tellSafeArea();
        break;
      case "web_app_close":
        this.around.close();
        break;
      case "web_app_data_send":
        await this.onTap(() => this.sendData(event));
        break;
      case "web_app_open_link":
      case "web_app_open_tg_link": {
        const link = linkOfEvent(event);
        if (link !== undefined) await this.onTap(() => this.around.openLink(link));
        break;
      }
      case "web_app_expand":
      case "web_app_request_viewport":
        this.tellViewport();
        break;
      case "web_app_request_theme":
        this.tellTheme();
        break;
      case "web_app_request_safe_area":
      case "web_app_request_content_safe_area":
        this.tellSafeArea();
        break;
      case "web_app_setup_main_button":
        if (Object.keys(fields).length > 0) this.set({ mainButton: parseMainButton(fields) });
        break;
      case "web_app_setup_back_button":
        this.set({ hasBackButton: isYes(fields.is_visible) });
        break;
      case "web_app_setup_closing_behavior":
        this.set({ asksBeforeClosing: isYes(fields.need_confirmation) });
        break;
      case "web_app_trigger_haptic_feedback":
        if (this.frame?.gate.isCovered === false) navigator.vibrate?.(10);
        break;
    }
  }

  /** What reaches beyond the mini app takes a tap in it, and one thing happens after the other. */
  private async onTap(work: () => Promise<void>): Promise<void> {
    const { frame } = this;
    if (this.acting === frame || !frame?.gate.takeTap()) return;
    this.acting = frame;
    await work();
    if (this.acting === frame) this.acting = null;
  }

  /** A text that couldn't be sent stays in the mini app, where it can be sent again. */
  private async sendData({ fields, text }: MiniAppEvent): Promise<void> {
    const { td, botUserId, answersAs } = this.launch;
    const { run } = this;
    try {
      if (answersAs !== undefined)
        await td.query({
          "@type": "sendWebAppData",
          bot_user_id: botUserId,
          button_text: answersAs,
          data: typeof fields.data === "string" ? fields.data : text,
        });
      if (!run.isDisposed) this.around.close();
    } catch (error) {
      if (!run.isDisposed) showFailure(error, "miniAppDataNotSent");
    }
  }

  private closeLaunch(web_app_launch_id: string): void {
    void this.launch.td.ask({ "@type": "closeWebApp", web_app_launch_id });
  }

  /** Nothing of the mini app is left; the page around it may still be there. */
  private end(): void {
    this.run.dispose();
    this.frame = null;
    this.set({ hasBackButton: false, mainButton: null, asksBeforeClosing: false });
  }

  private set(
    change: Partial<
      Pick<MiniApp, "state" | "failure" | "hasBackButton" | "mainButton" | "asksBeforeClosing">
    >,
  ): void {
    Object.assign(this, change);
    this.notifyListeners();
  }
}

/** Pages write it in many ways. */
const isYes = (value: unknown) =>
  value === true || value === "true" || value === "1" || (typeof value === "number" && value !== 0);
