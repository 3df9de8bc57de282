/*
 * Lets the user pick a custom emoji as status from a grid, with a tab for the suggestions and one
 * for each pack. The chosen tab decides which ids fill the grid; the loading, failed and empty
 * states all follow from that one list. The sheet sends nothing itself: a tap hands the id to
 * onChoose, with 0n for taking the status away.
 */
import { type ReactNode, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { useSelector } from "../../base/useSelector.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import text from "../../theme/text.module.css";
import { CustomEmojiView } from "../emoji/CustomEmojiView.tsx";
import type { CustomEmojiPack } from "../stores/EmojiStore.ts";
import styles from "./StatusSheet.module.css";
import { suggestedStatuses } from "./suggestedStatuses.ts";

interface StatusSheetProps {
  /** 0 for none. */
  current: bigint;
  /**
   * Receives 0n when the status is to be cleared.
   */
  onChoose: (id: bigint) => void;
}

/**
 * One shared array, so that the selector below returns the same reference each time for an account
 * without premium; a fresh [] would look like a change on every call.
 */
const none: readonly CustomEmojiPack[] = [];

/** The suggested statuses and, for those who may use them, the installed packs of custom emoji. */
export function StatusSheet({ current, onChoose }: StatusSheetProps) {
  const { l10n } = useL10n();
  const { td, emojiPacks } = useAccount();
  const packs = useSelector(emojiPacks, (store) => (store.isPremium ? store.packs : none));
  const suggestions = useLoaded(() => suggestedStatuses(td));
  // Holds the id and not the pack, because the store replaces its packs array as sets load or
  // change. Undefined stands for the tab of suggestions.
  const [selected, setSelected] = useState<bigint>();
  // A selected pack that has since been uninstalled isn't found, which brings the sheet back to
  // the suggestions.
  const pack = packs.find(({ id }) => id === selected);
  // Undefined just while the suggestions are shown and not there yet; a pack has its stickers at
  // hand and never waits. Ids of 0n are dropped because choosing one would clear the status:
  // stickers with 7n, 0n and 9n give two cells.
  const ids = pack
    ? pack.stickers.map(({ customEmojiId }) => customEmojiId).filter((id) => id !== 0n)
    : suggestions.value;
  // During a retry the ring takes the place of the failure.
  const hasFailed = suggestions.hasFailed && !suggestions.isLoading;
  // Without packs, which is also the case for an account without premium, the empty grid speaks of
  // premium; with packs it merely says that there are none.
  const nothing =
    packs.length === 0 ? "emojiStatusNoAvailableStatusesPremiumRequired" : "emojiStatusNoAvailableStatuses";
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <div className={styles.head}>
        <h2 className={text.title}>{l10n("emojiStatusSetTitle")}</h2>
        {current !== 0n && (
          <Pressable className={classNames(styles.clear, text.bodyLarge)} onTap={() => onChoose(0n)}>
            {l10n("emojiStatusClear")}
          </Pressable>
        )}
      </div>
      {!ids && (
        <div className={styles.state}>
          {hasFailed ? (
            <LoadFailure error={suggestions.error} onRetry={() => void suggestions.reload()} />
          ) : (
            <ProgressRing size={24} />
          )}
        </div>
      )}
      {ids?.length === 0 && <p className={classNames(styles.state, text.callout)}>{l10n(nothing)}</p>}
      {ids && ids.length > 0 && (
        <div className={styles.grid}>
          {ids.map((id, index) => (
            <Pressable
              key={String(id)}
              className={styles.cell}
              label={`${l10n("emojiStatusSetTitle")} ${index + 1}`}
              aria-pressed={id === current}
              onTap={() => onChoose(id)}
            >
              <CustomEmojiView customEmojiId={id} tint="var(--color-label)" />
            </Pressable>
          ))}
        </div>
      )}
      {packs.length > 0 && (
        <Choices role="tablist" aria-label={l10n("emojiStatusSetTitle")} className={styles.tabs}>
          <Tab label={l10n("emojiStatusSetTitle")} isSelected={!pack} onTap={() => setSelected(undefined)}>
            <AppIcon icon="smileySolid" size={24} />
          </Tab>
          {packs.map((one) => (
            <Tab
              key={String(one.id)}
              label={one.title}
              isSelected={one === pack}
              onTap={() => setSelected(one.id)}
            >
              <PackIcon pack={one} />
            </Tab>
          ))}
        </Choices>
      )}
    </div>
  );
}

function Tab(props: { label: string; isSelected: boolean; onTap: () => void; children: ReactNode }) {
  // isSelected is taken out because Pressable gets it as aria-selected; label, onTap and children
  // pass through unchanged.
  const { isSelected, ...rest } = props;
  return <Pressable role="tab" aria-selected={isSelected} className={styles.tab} {...rest} />;
}

function PackIcon({ pack: { stickers, cover } }: { pack: CustomEmojiPack }) {
  // The first sticker may lack a custom emoji id, so the search goes on to one that has it; the
  // cover and then a plain smiley are the fallbacks.
  const first = stickers.find(({ customEmojiId }) => customEmojiId !== 0n);
  if (first)
    return <CustomEmojiView customEmojiId={first.customEmojiId} size={24} tint="var(--color-label)" />;
  return cover ? <TDImage image={cover} fit="contain" /> : <AppIcon icon="smiley" size={24} />;
}
