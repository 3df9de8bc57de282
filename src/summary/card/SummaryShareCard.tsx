import { classNames } from "../../base/classNames.ts";
import { appIconPictures } from "../../components/icons/appIconPictures.ts";
import text from "../../theme/text.module.css";
import { directionOf } from "./directionOf.ts";
import type { SummaryCardContent } from "./SummaryCardContent.ts";
import styles from "./SummaryShareCard.module.css";

/** A summary as it is shown in the program; `buildSummarySharePng` makes a picture of the same. */
export function SummaryShareCard({ content }: { content: SummaryCardContent }) {
  return (
    <article className={styles.card}>
      <div className={styles.header}>
        <img src={appIconPictures.default} width={28} height={28} alt="" draggable={false} />
        <span className={styles.product}>Zelk</span>
        <span className={classNames(text.caption, styles.range)}>{content.rangeLabel}</span>
      </div>
      {content.chatTitle && (
        <span dir={directionOf(content.chatTitle)} className={classNames(text.caption, styles.muted)}>
          {content.chatTitle}
        </span>
      )}
      <h3 dir={directionOf(content.headline)} className={styles.headline}>
        {content.headline}
      </h3>
      <div className={styles.panel}>
        {content.points.length > 0 && (
          <ol className={classNames(text.callout, styles.points)}>
            {content.points.map((point) => (
              <li key={point}>
                <span dir={directionOf(point)}>{point}</span>
              </li>
            ))}
          </ol>
        )}
        {content.todo && (
          <p dir={directionOf(content.todo)} className={classNames(text.callout, styles.todo)}>
            {content.todo}
          </p>
        )}
      </div>
      <span className={classNames(text.caption, styles.muted)}>{content.footer}</span>
    </article>
  );
}
