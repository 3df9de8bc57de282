/*
 * Draws the ad of one slot, or empty outlines for as long as the slot has none.
 * `ChannelNativeAdCard` watches the shared `ChannelAds` and passes a loaded ad on to `LoadedAd`,
 * along with the caption that both forms have in common. The link can be followed by the button or
 * by Enter on the card, and both ways are closed while messages are being selected.
 */
import type { KeyboardEvent, ReactNode } from "react";
import { classNames } from "../base/classNames.ts";
import { useSelector } from "../base/useSelector.ts";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useModels } from "../models/useModels.ts";
import { useNavigator } from "../navigation/usePage.ts";
import text from "../theme/text.module.css";
import type { Ad } from "./AdProvider.ts";
import type { ChannelAds } from "./ChannelAds.tsx";
import styles from "./ChannelNativeAdCard.module.css";

interface ChannelAdCardProps {
  ads: ChannelAds;
  slot: number;
  isSelecting: boolean;
}

/** An ad among a channel's posts, or its outlines while it loads. Both are equally high: nothing around it moves. */
export function ChannelNativeAdCard({ ads, slot, isSelecting }: ChannelAdCardProps) {
  const { l10n } = useL10n();
  // Undefined while the slot loads and also after its load failed, so the outlines alone don't
  // mean that an ad is coming; `ChannelAds.offers` tells whether to expect one.
  const ad = useSelector(ads, () => ads.adForSlot(slot));
  const sponsored = l10n("channelAdSponsored");
  // Built before the branch so that the outlines and the loaded ad end in the same caption, which
  // helps to keep their heights equal.
  const caption = <div className={styles.caption}>{sponsored}</div>;
  if (ad) return <LoadedAd ad={ad} isSelecting={isSelecting} sponsored={sponsored} caption={caption} />;
  return (
    <div className={styles.frame} aria-hidden>
      <div className={classNames(styles.card, styles.outlines)}>
        <i />
        <i />
        <i />
        <i />
      </div>
      {caption}
    </div>
  );
}

interface LoadedAdProps {
  ad: Ad;
  isSelecting: boolean;
  sponsored: string;
  caption: ReactNode;
}

function LoadedAd({ ad, isSelecting, sponsored, caption }: LoadedAdProps) {
  const { l10n } = useL10n();
  const { links } = useModels();
  const navigator = useNavigator();
  // Goes through the links model with the current navigator, so the program decides how the
  // address opens and the page isn't left for it.
  const follow = () => void links.open(navigator, ad.link);
  const onKeyDown = (event: KeyboardEvent) => {
    // Key events bubble up from the button inside. Without the comparison of targets, Enter on the
    // button would also be handled here and could follow the link a second time.
    if (event.key === "Enter" && !isSelecting && event.target === event.currentTarget) follow();
  };
  return (
    <article
      tabIndex={-1}
      className={styles.frame}
      aria-label={[sponsored, ad.title, ad.text].join(l10n("listSeparator"))}
      onKeyDown={onKeyDown}
    >
      <div className={styles.card}>
        {ad.picture && <img className={styles.picture} src={ad.picture} alt="" draggable={false} />}
        <div dir="auto" className={classNames(text.oneLine, styles.title)}>
          {ad.title}
        </div>
        <div dir="auto" className={classNames(text.twoLines, text.toRead, styles.text)}>
          {ad.text}
        </div>
        <Pressable className={classNames(text.oneLine, styles.action)} disabled={isSelecting} onTap={follow}>
          {ad.action}
        </Pressable>
      </div>
      {caption}
    </article>
  );
}
