/*
 * Shows a grid of emoji with a strip of tabs below it, and hands the one that was tapped to the
 * text controller. The chosen tab is kept in the panels object and not here, so it outlasts this
 * component: a tap on a tab writes the set's id there, or undefined for the standard emoji, and
 * the selector brings it back for the next drawing.
 */
import { useEffect } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useAccount } from "../../../models/useAccount.ts";
import { CustomEmojiView } from "../../../stickers/emoji/CustomEmojiView.tsx";
import type { CustomEmojiPack } from "../../../stickers/stores/EmojiStore.ts";
import type { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";
import { CellGrid } from "./CellGrid.tsx";
import type { ComposerPanels } from "./ComposerPanels.ts";
import { emojiCatalogue } from "./emojiCatalogue.ts";
import { firstCharacter } from "./firstCharacter.ts";
import styles from "./panels.module.css";
import { TabStrip } from "./TabStrip.tsx";

const columns = 8;
/**
 * Can't clash with the key of a set, which is its numeric id written out.
 */
const standard = "standard";

interface EmojiPanelProps {
  panels: ComposerPanels;
  controller: EmojiTextEditingController;
}

/** Puts emoji into the text: the standard ones, and those of the user's sets. */
export function EmojiPanel({ panels, controller }: EmojiPanelProps) {
  const { l10n } = useL10n();
  const store = useAccount().emojiPacks;
  const packs = useSelector(store, (model) => model.packs);
  useEffect(() => store.loadIfNeeded(), [store]);
  const tab = useSelector(panels, ({ emojiTab }) => emojiTab);
  // Undefined for the standard tab, and also for a set that isn't in the list, for instance before
  // the packs are loaded. The standard grid is drawn in both cases.
  const pack = packs.find(({ id }) => id === tab);
  const selected = tab === undefined ? standard : String(tab);
  const tabs = [
    {
      key: standard,
      title: l10n("composerEmoji"),
      picture: (
        <AppIcon icon="smileySolid" size={20} color={tab === undefined ? "var(--brand)" : undefined} />
      ),
      onTap: () => panels.showEmoji(undefined),
    },
    ...packs.map((one) => ({
      key: String(one.id),
      title: one.title,
      picture: <PackPicture pack={one} />,
      onTap: () => panels.showEmoji(one.id),
    })),
  ];
  // The grids have different keys, so changing the tab mounts a new one, whose current cell is the
  // first again. Without that, the place reached in one set would carry over to the next. Stickers
  // with a customEmojiId of 0n are left out, since the id is what gets drawn and inserted.
  return (
    <div className={styles.panel}>
      {pack ? (
        <CellGrid
          key={selected}
          sections={[{ items: pack.stickers.filter(({ customEmojiId }) => customEmojiId !== 0n) }]}
          columns={columns}
          keyOf={({ customEmojiId }) => `${customEmojiId}`}
          label={({ emoji }) => emoji || pack.title}
          draw={({ customEmojiId }) => <CustomEmojiView customEmojiId={customEmojiId} size={34} />}
          onPick={({ customEmojiId, emoji }) => controller.insertCustomEmoji(customEmojiId, emoji)}
        />
      ) : (
        <CellGrid
          key={standard}
          sections={emojiCatalogue.map(({ title, emoji }) => ({ title: l10n(title), items: emoji }))}
          columns={columns}
          keyOf={(emoji) => emoji}
          label={(emoji) => emoji}
          draw={(emoji) => <span className={styles.emoji}>{emoji}</span>}
          onPick={(emoji) => controller.insertFormattedText(emoji)}
        />
      )}
      <TabStrip tabs={tabs} selected={selected} />
    </div>
  );
}

function PackPicture({ pack: { title, cover, stickers } }: { pack: CustomEmojiPack }) {
  const id = stickers[0]?.customEmojiId;
  // The first sticker stands for the set. An empty set has no id, and 0n counts as none too: then
  // the cover is taken, and without a cover the first character of the title.
  if (id) return <CustomEmojiView customEmojiId={id} size={28} />;
  return cover ? <TDImage image={cover} cornerRadius={4} /> : firstCharacter(title);
}
