import { useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { CustomEmojiInText } from "../../../stickers/emoji/CustomEmojiInText.tsx";
import type { CustomEmojiPack } from "../../../stickers/stores/EmojiStore.ts";
import { type AvailableReactions, spelledAs } from "../../model/actions/availableReactions.ts";
import styles from "./reactions.module.css";

const standardReactions =
  "👍 👎 ❤️ 🔥 🥰 👏 😁 🤔 🤯 😱 🤬 😢 🎉 🤩 🤮 💩 🙏 👌 🕊️ 🤡 🥱 🥴 😍 🐳 🌚 🌭 💯 🤣 ⚡ 🍌 🏆 💔 🤨 😐 🍓 🍾 💋 🖕 😈 😴".split(
    " ",
  );

interface ReactionPickerProps {
  /** Undefined for all. */
  available?: AvailableReactions;
  packs: readonly CustomEmojiPack[];
  isChosen: (reaction: string | bigint) => boolean;
  onReact: (reaction: string | bigint) => void;
}

/** All reactions: the standard ones, and a tab for each of the user's sets of custom emoji. */
export function ReactionPicker({ available, packs, isChosen, onReact }: ReactionPickerProps) {
  const { l10n } = useL10n();
  const [packId, setPackId] = useState<bigint>();
  const pack = packs.find(({ id }) => id === packId);
  return (
    <div data-ground="solid" className={styles.picker}>
      <div className={styles.grid}>
        {pack
          ? pack.stickers
              .filter(({ customEmojiId }) => customEmojiId !== 0n)
              .map(({ customEmojiId: id, emoji }) => (
                <Pressable
                  key={String(id)}
                  role="menuitemcheckbox"
                  aria-checked={isChosen(id)}
                  className={styles.cell}
                  onTap={() => onReact(id)}
                >
                  <CustomEmojiInText id={id} emoji={emoji} className={styles.custom} />
                </Pressable>
              ))
          : standardReactions
              .filter((emoji) => !available || spelledAs(emoji, available))
              .map((emoji) => (
                <Pressable
                  key={emoji}
                  role="menuitemcheckbox"
                  aria-checked={isChosen(emoji)}
                  className={styles.cell}
                  onTap={() => onReact(emoji)}
                >
                  {emoji}
                </Pressable>
              ))}
      </div>
      {packs.length > 0 && available?.allowsCustom !== false && (
        <div className={styles.tabs}>
          <Tab label={l10n("composerEmoji")} isSelected={!pack} onTap={() => setPackId(undefined)}>
            <AppIcon icon="smiley" size={22} />
          </Tab>
          {packs.map(({ id, title, stickers: [first] }) => (
            <Tab key={String(id)} label={title} isSelected={id === packId} onTap={() => setPackId(id)}>
              {first?.customEmojiId ? (
                <CustomEmojiInText id={first.customEmojiId} emoji={first.emoji} className={styles.custom} />
              ) : (
                <AppIcon icon="sticker" size={22} />
              )}
            </Tab>
          ))}
        </div>
      )}
    </div>
  );
}

interface TabProps {
  label: string;
  isSelected: boolean;
  onTap: () => void;
  children: React.ReactNode;
}

function Tab({ label, isSelected, onTap, children }: TabProps) {
  return (
    <Pressable
      className={classNames(styles.tab, isSelected && styles.selected)}
      label={label}
      role="menuitemradio"
      aria-checked={isSelected}
      onTap={onTap}
    >
      {children}
    </Pressable>
  );
}
