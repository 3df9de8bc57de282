import { useContext, useEffect, useState } from "react";
import { Navigator } from "../../navigation/Navigator.ts";
import type { PageRef } from "../../navigation/Pages.ts";
import { PageContext, useNavigator } from "../../navigation/usePage.ts";
import { useLogicalSize } from "../../theme/root/LogicalScreen.ts";
import { usesTabletSplit } from "../../theme/root/usesTabletSplit.ts";
import { type SettingsDetail, SettingsSplit } from "./SettingsSplit.tsx";
import { SettingsView } from "./SettingsView.tsx";
import { settingsEntries } from "./settingsEntries.ts";

/** All settings: a list, and on large screens beside it the page that was chosen. */
export function SettingsShell() {
  const navigator = useNavigator();
  const isSplit = useLogicalSize(usesTabletSplit);
  const [detail, setDetail] = useState<SettingsDetail | null>(null);
  useEffect(() => () => detail?.navigator.dispose(), [detail]);
  const entry = useContext(PageContext)!;
  // Where there is no room beside the list any more, what is open there goes on over it, and comes back with the room.
  useEffect(() => {
    if (!isSplit && detail) {
      void navigator.open(detail.page);
      detail.navigator.moveAbove(detail.navigator.entries[0]!, navigator);
      setDetail(null);
    } else if (isSplit && !detail) {
      const opened = navigator.entries[navigator.entries.indexOf(entry) + 1];
      const page = settingsEntries.flat().find((row) => row.page.name === opened?.page?.name)?.page;
      if (!opened || !page) return;
      const beside = new Navigator();
      navigator.moveAbove(opened, beside);
      navigator.close(opened);
      setDetail({ page, navigator: beside });
    }
  }, [isSplit, detail, navigator, entry]);
  if (!isSplit) return <SettingsView onOpen={(page) => void navigator.open(page)} />;
  const open = (page: PageRef) => {
    if (page.name !== detail?.page.name) setDetail({ page, navigator: new Navigator() });
  };
  return <SettingsSplit detail={detail} onOpen={open} />;
}
