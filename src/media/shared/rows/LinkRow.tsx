import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { dotted } from "../../../l10n/dotted.ts";
import { useDateText } from "../../../l10n/useDateText.ts";
import { useModels } from "../../../models/useModels.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import { MessageLinkPreview } from "../../../records/MessageLinkPreview.ts";
import { shortAddress } from "../../../records/parse/text/shortAddress.ts";
import text from "../../../theme/text.module.css";
import { useSharedMedia } from "../useMediaActions.ts";
import { useSource } from "../useSource.ts";
import styles from "./MediaRow.module.css";
import { MediaRow, type RowProps } from "./MediaRow.tsx";
import { fromSource, linkAddress, linkTitle } from "./texts.ts";

export function LinkRow({ message }: RowProps) {
  const { listLabel } = useDateText();
  const media = useSharedMedia();
  const { links } = useModels();
  const navigator = useNavigator();
  // A film can bring a link too.
  const isHere = useSelector(media, () => media.fileState(message)?.isCompleted ?? false);
  const address = linkAddress(message);
  const words = message.linkPreview && MessageLinkPreview.namedAddress(message.linkPreview);
  const { chat, sender } = useSource(message);
  const source = media.isGlobal ? chat : sender;
  return (
    <MediaRow
      message={message}
      onTap={() => address && void links.open(navigator, address, { words })}
      picture={
        <span className={styles.glyph} data-here={isHere || undefined}>
          <AppIcon icon="link" size={22} />
          {isHere && <AppIcon icon="checkCircleSolid" size={16} className={styles.here} />}
        </span>
      }
    >
      <strong className={classNames(styles.title, text.callout)} dir="auto">
        {linkTitle(message)}
      </strong>
      <span className={styles.address}>{shortAddress(address)}</span>
      <span className={styles.line}>{dotted(listLabel(message.date), fromSource(source))}</span>
    </MediaRow>
  );
}
