/*
 * Shows one sticker set as a grid above a strip of tabs for all the sets. The sets come from the
 * account's sticker store, and the id of the chosen tab from `panels`, so nothing about the choice
 * is kept here except the set shown last. Tapping a tab writes its id to `panels` and asks the
 * store for that set; the new state comes back through the selectors and draws the grid again.
 * Each set passes through loading, failed or loaded, and an empty list of sets has notices of its
 * own.
 */
import { useEffect, useRef } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { LoadFailure } from "../../../components/labels/LoadFailure.tsx";
import { useFirstOrder } from "../../../components/rows/useFirstOrder.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useAccount } from "../../../models/useAccount.ts";
import { StickerPreview } from "../../../stickers/sets/StickerPreview.tsx";
import type { StickerItem } from "../../../stickers/stores/StickerItem.ts";
import { type StickerPack, StickerStore } from "../../../stickers/stores/StickerStore.ts";
import { CellGrid } from "./CellGrid.tsx";
import type { ComposerPanels } from "./ComposerPanels.ts";
import { firstCharacter } from "./firstCharacter.ts";
import styles from "./panels.module.css";
import { TabStrip } from "./TabStrip.tsx";

interface StickerPanelProps {
  panels: ComposerPanels;
  onPick: (sticker: StickerItem) => void;
}

/** The recent stickers and those of the user's sets. */
export function StickerPanel({ panels, onPick }: StickerPanelProps) {
  const store = useAccount().stickers;
  const packs = useSelector(store, (model) => model.packs);
  useEffect(() => store.loadIfNeeded(), [store]);
  const tab = useSelector(panels, ({ stickerTab }) => stickerTab);
  // A set that was removed meanwhile gives way to the first one, which stays when others come before it.
  const first = useRef<bigint>(undefined);
  // With sets 5, 7 and 9 and no tab chosen, 5 is shown. If 3 is then put in front, 5 is still
  // found through `first`, where `packs[0]` would jump to 3. Only an empty list leaves `pack`
  // undefined.
  const pack = packs.find(({ id }) => id === tab) ?? packs.find(({ id }) => id === first.current) ?? packs[0];
  // Follows a chosen set too: once that one is removed, both searches miss and `packs[0]` is
  // taken.
  first.current = pack?.id;
  const tabs = packs.map((one) => ({
    key: String(one.id),
    title: one.title,
    picture: <PackPicture pack={one} isSelected={one === pack} />,
    // A tap on the tab that is open already doesn't run the effect in `Stickers` again, as the id
    // is the same, but it still asks for the set here.
    onTap: () => {
      panels.showStickers(one.id);
      void store.loadPack(one.id);
    },
  }));
  // The key makes a new `Stickers` for each set, so the order it remembers never carries over from
  // one set to another.
  return (
    <div className={styles.panel}>
      {pack ? <Stickers key={String(pack.id)} pack={pack} onPick={onPick} /> : <Nothing />}
      <TabStrip tabs={tabs} selected={pack && String(pack.id)} />
    </div>
  );
}

const fileIdOf = ({ fileId }: StickerItem) => fileId;

function Stickers({ pack, onPick }: { pack: StickerPack } & Pick<StickerPanelProps, "onPick">) {
  const store = useAccount().stickers;
  const { id, loaded, hasFailed, stickers, title } = pack;
  useEffect(() => void store.loadPack(id), [store, id]);
  // What was just used comes first among the recent ones only when they are opened again.
  const inOrder = useFirstOrder(stickers, fileIdOf);
  // Has to stay below the hooks, which must run in every render. Failure is checked before
  // `loaded`, so a set that failed offers another try and not an endless ring.
  if (hasFailed) return <Failure onRetry={() => void store.loadPack(id)} />;
  if (!loaded) {
    return (
      <div className={styles.notice}>
        <ProgressRing size={24} />
      </div>
    );
  }
  return (
    <CellGrid
      sections={[{ items: inOrder }]}
      columns={4}
      gap={8}
      keyOf={fileIdOf}
      label={({ emoji }) => emoji || title}
      draw={(sticker) => <StickerPreview sticker={sticker} radius={6} />}
      onPick={onPick}
    />
  );
}

function Nothing() {
  const { l10n } = useL10n();
  const store = useAccount().stickers;
  const isLoading = useSelector(store, ({ loading }) => loading);
  const hasFailed = useSelector(store, (model) => model.hasFailed);
  // During another try the loading notice takes the place of the failure, even while `hasFailed`
  // is still set.
  if (hasFailed && !isLoading) return <Failure onRetry={() => void store.load()} />;
  return <div className={styles.notice}>{l10n(isLoading ? "composerLoadingEmoji" : "composerNoEmoji")}</div>;
}

function Failure({ onRetry }: { onRetry: () => void }) {
  return (
    <div className={styles.notice}>
      <LoadFailure onRetry={onRetry} />
    </div>
  );
}

function PackPicture({ pack, isSelected }: { pack: StickerPack; isSelected: boolean }) {
  const store = useAccount().stickers;
  const { id, title, cover } = pack;
  const hasCover = cover !== undefined;
  // Tabs out of view aren't mounted, so covers are asked for as the strip is scrolled. Depending
  // on `hasCover` and not on the cover itself keeps a replaced cover from running this again.
  useEffect(() => (hasCover ? undefined : store.wantCover(id)), [store, id, hasCover]);
  if (id === StickerStore.recentId)
    return <AppIcon icon="clock" size={20} color={isSelected ? "var(--brand)" : undefined} />;
  return cover ? <StickerPreview sticker={cover} radius={4} /> : firstCharacter(title);
}
