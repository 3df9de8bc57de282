/*
 * Shows one mini app between a header and its main button, under a cover while it loads or after
 * it failed. `MiniApp` holds the state and notifies; the components read it through selectors and
 * pass on taps, changes of size and changes of theme. An effect starts it once the holder element
 * exists, and disposes of it when the page goes. Leaving by the close button or by going back
 * first asks the user, if the mini app wants that.
 */
import { type KeyboardEvent, type MouseEvent, useContext, useEffect, useRef, useState } from "react";
import { useSelector } from "../base/useSelector.ts";
import { watchSize } from "../base/watchSize.ts";
import { Button } from "../components/controls/Button.tsx";
import { IconButton } from "../components/controls/IconButton.tsx";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { NavHeader } from "../components/NavHeader.tsx";
import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { useModels } from "../models/useModels.ts";
import { keepSpareEntry } from "../navigation/keepSpareEntry.ts";
import type { Pages } from "../navigation/Pages.ts";
import {
  PageContext,
  useBackHandler,
  useClosePage,
  useNavigator,
  usePageTitleId,
} from "../navigation/usePage.ts";
import { listenToSystemBrightness } from "../theme/colors/brightness.ts";
import page from "../theme/page.module.css";
import { MiniApp } from "./MiniApp.ts";
import styles from "./MiniAppPage.module.css";

/** A bot's mini app, with the program's own controls around it. */
export function MiniAppPage({ launch }: Pages["miniApp"]["input"]) {
  const { l10n } = useL10n();
  const { platform, theme, links } = useModels();
  const { chatDeepLinks } = useAccount();
  const navigator = useNavigator();
  const close = useClosePage();
  const entry = useContext(PageContext)!;
  const titleId = usePageTitleId()!;
  const holder = useRef<HTMLDivElement>(null);
  // Made once for the page: a `launch` that changes later isn't picked up.
  const [app] = useState(() => {
    /** A chat that the mini app has opened lies over it. Without the mini app it belongs with the other chats. */
    const moveToChats = () => {
      const { page: top, key } = navigator.top;
      // Runs after closing and after each opened link, as either may come last. It acts only if
      // this page is gone and the chat on top has a greater key: with 5 for this page, a chat with
      // 7 is moved.
      if (top?.name === "chat" && key > entry.key && !navigator.entries.includes(entry))
        chatDeepLinks.openChat(top.input);
    };
    return new MiniApp(launch, {
      platform,
      theme,
      titleId,
      close: (address) => {
        // Closing comes first, since `moveToChats` does nothing while this page is among the
        // entries.
        close(address);
        moveToChats();
      },
      openLink: (link) => links.open(navigator, link, { origin: "miniApp" }).then(moveToChats),
    });
  });
  // For a retry: `app.start` ends the former run before it begins anew.
  const start = () => void app.start(holder.current!);
  useEffect(() => {
    void app.start(holder.current!);
    const connections = [
      watchSize(holder.current!, () => app.tellViewport()),
      theme.addListener(() => app.tellTheme()),
      listenToSystemBrightness(() => app.tellTheme()),
    ];
    return () => {
      for (const connection of connections) connection.dispose();
      app.dispose();
      // Pages within the mini app have left entries that lead nowhere now.
      keepSpareEntry();
    };
  }, [app, theme]);

  const hasBackButton = useSelector(app, (model) => model.hasBackButton);
  // Until it is `shown`, the holder is marked as hidden but stays in the document, because the
  // frame already loads in it.
  const state = useSelector(app, (model) => model.state);
  const leave = async () => {
    // Read at the moment of the tap; nothing drawn depends on it, so it needs no selector.
    const isMeant = !app.asksBeforeClosing || (await confirmDialog(lossQuestion));
    if (isMeant) close();
  };
  // True means that the question has taken over, and `leave` closes the page itself after a yes.
  useBackHandler(() => {
    if (app.asksBeforeClosing) void leave();
    return app.asksBeforeClosing;
  });
  return (
    <div className={page.page}>
      <NavHeader
        title={app.title}
        showBack={false}
        onBack={hasBackButton ? () => app.pressBackButton() : undefined}
        trailing={<IconButton icon="close" label={l10n("miniAppClose")} onTap={() => void leave()} />}
      />
      <div className={styles.body}>
        <div ref={holder} className={styles.holder} data-hidden={state !== "shown" || undefined} />
        {state === "loading" && (
          <div className={styles.cover}>
            <ProgressRing size={28} label={l10n("miniAppTitle")} />
          </div>
        )}
        {state === "failed" && (
          <div className={styles.cover}>
            <LoadFailure error={app.failure} onRetry={start} />
          </div>
        )}
      </div>
      <MainButtonBar app={app} />
    </div>
  );
}

function MainButtonBar({ app }: { app: MiniApp }) {
  const button = useSelector(app, (model) => model.mainButton);
  if (!button) return null;
  // Both listeners work in the capture phase, so they see an event before the button does.
  return (
    <div className={styles.bar} onClickCapture={ignoreRepeatedClicks} onKeyDownCapture={ignoreRepeatedKeys}>
      <Button
        kind="primary"
        className={styles.main}
        style={{ background: button.color, color: button.textColor }}
        disabled={!button.isActive}
        busy={button.isBusy}
        onTap={() => app.pressMainButton()}
      >
        <span dir="auto" className={styles.label}>
          {button.text}
        </span>
      </Button>
    </div>
  );
}

/** Whoever double-clicks "Order", or holds Enter down, orders once. */
function ignoreRepeatedClicks(event: MouseEvent): void {
  // `detail` counts clicks in a row: 1 passes, 2 and more are stopped. A click made with the
  // keyboard has 0 and passes too.
  if (event.detail > 1) event.stopPropagation();
}

function ignoreRepeatedKeys(event: KeyboardEvent): void {
  // Without its default action, a repeated keydown makes no further click; the first one, where
  // `repeat` is false, still does.
  if (event.repeat) event.preventDefault();
}

const lossQuestion = {
  title: "miniAppCloseTitle",
  message: "miniAppCloseMessage",
  confirmText: "miniAppClose",
  destructive: true,
};
