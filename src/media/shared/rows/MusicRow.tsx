import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { DateText } from "../../../l10n/DateText.ts";
import { dotted } from "../../../l10n/dotted.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import text from "../../../theme/text.module.css";
import { useMediaActions, useSharedMedia } from "../useMediaActions.ts";
import { useSource } from "../useSource.ts";
import styles from "./MediaRow.module.css";
import { MediaRow, type RowProps } from "./MediaRow.tsx";
import { durationOf, fromSource, musicTitle } from "./texts.ts";

export function MusicRow({ message }: RowProps) {
  const media = useSharedMedia();
  const { l10n } = useL10n();
  const { music: player } = useModels();
  const { openSource } = useMediaActions();
  const { music } = message;
  const { chat: source } = useSource(message);
  const isActive = useSelector(player, () => player.isActive(music?.file));
  const trackOf = (other: ChatMessage) => ({
    ...other,
    chatId: media.sourceChatId(other),
    senderName: media.sourceTitle(other),
  });
  const isCollected = useSelector(player, () => player.isInPlaylist(trackOf(message)));
  const play = () => {
    if (music?.file) player.play(trackOf(message), { visibleQueue: media.items.map(trackOf) });
    else openSource(message);
  };
  const collect = () =>
    showToast(
      player.togglePlaylist(trackOf(message))
        ? "musicPlayerAddedToPlaylist"
        : "musicPlayerRemovedFromPlaylist",
    );
  return (
    <MediaRow
      message={message}
      onTap={play}
      picture={
        <span className={classNames(styles.round, styles.music)}>
          {music?.cover ? <TDImage image={music.cover} /> : <AppIcon icon="musicNoteSolid" size={22} />}
        </span>
      }
      trailing={
        <>
          <IconButton
            icon="playlist"
            label={l10n(isCollected ? "musicPlayerRemoveFromPlaylist" : "musicPlayerAddToPlaylist")}
            size={18}
            target={32}
            color={isCollected ? "var(--music)" : "var(--color-secondary-label)"}
            disabled={!music?.file}
            data-deed={isCollected ? "remove" : "add"}
            onTap={collect}
          />
          <span className={classNames(styles.length, text.caption)} data-active={isActive || undefined}>
            {durationOf(music?.duration)}
          </span>
        </>
      }
    >
      <strong
        className={classNames(styles.longTitle, text.callout, text.twoLines)}
        data-active={isActive || undefined}
        dir="auto"
      >
        {musicTitle(message)}
      </strong>
      <span className={styles.line}>
        {dotted(
          music?.performer?.trim(),
          DateText.listLabel(message.date),
          media.isGlobal ? fromSource(source) : "",
        )}
      </span>
    </MediaRow>
  );
}
