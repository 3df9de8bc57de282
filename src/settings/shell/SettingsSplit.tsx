import { useEffect, useRef } from "react";
import { Divider } from "../../components/Divider.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { takeFocus } from "../../components/overlay/focus.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { Navigator, PageEntry } from "../../navigation/Navigator.ts";
import { NavigatorView, PageContent } from "../../navigation/NavigatorView.tsx";
import type { PageRef } from "../../navigation/Pages.ts";
import { useBackHandler, useNavigator } from "../../navigation/usePage.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import styles from "./SettingsSplit.module.css";
import { SettingsView } from "./SettingsView.tsx";
import { settingsEntries } from "./settingsEntries.ts";

export interface SettingsDetail {
  readonly page: PageRef;
  /** Pages that the chosen one opens cover only its pane. */
  readonly navigator: Navigator;
}

interface SettingsSplitProps {
  detail: SettingsDetail | null;
  onOpen: (page: PageRef) => void;
}

/** The list, and beside it the page that was chosen. */
export function SettingsSplit({ detail, onOpen }: SettingsSplitProps) {
  const { l10n } = useL10n();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  useBackHandler(() => detail?.navigator.back() ?? false);
  const navigator = useNavigator();
  /** The list's own way back leads out of all settings: it goes back as often as that closes a page beside the list. */
  const leave = () => {
    let top: PageEntry | undefined;
    do {
      top = detail?.navigator.top;
      navigator.back();
    } while (detail?.navigator.top !== top);
  };
  const split = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const pane = useRef<HTMLDivElement>(null);
  const chosen = detail?.page.name;
  // The page's own heading may come only after the keyboard.
  const title = settingsEntries.flat().find(({ page }) => page.name === chosen)?.title ?? "profileSettings";
  useEffect(() => {
    if (chosen) takeFocus(pane.current!, pane.current!);
  }, [chosen]);
  // Written to the element itself: neither pane is drawn anew while the border moves.
  const resize = (by: number) => {
    const most = Math.min(420, 0.55 * split.current!.offsetWidth);
    const width = Math.max(320, Math.min(list.current!.offsetWidth + by, most));
    split.current!.style.setProperty("--list-width", `${width}px`);
  };
  return (
    <div ref={split} className={styles.split}>
      <div ref={list} className={styles.list}>
        <SettingsView onOpen={onOpen} current={detail?.page.name ?? null} onBack={leave} />
      </div>
      <Divider label={l10n("sidebarWidth")} className={styles.divider} onDrag={resize} />
      <section ref={pane} className={styles.detail} tabIndex={-1} aria-label={l10n(title)}>
        {detail ? (
          <NavigatorView key={detail.page.name} navigator={detail.navigator}>
            <PageContent page={detail.page} />
          </NavigatorView>
        ) : (
          <ChatWallpaperLayer wallpaperId={wallpaperId}>
            <EmptyState icon="gear" title="settingsSelectItem" />
          </ChatWallpaperLayer>
        )}
      </section>
    </div>
  );
}
