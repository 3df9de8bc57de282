/*
 * Draws the rules in portions, each with a button that removes it. An empty element after the list
 * is watched, and as it comes near the visible area the number of drawn rows grows. Removing moves
 * the focus first and then tells the caller, who owns the rules.
 */
import { useEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { labelled } from "../../l10n/labelled.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./KeywordRules.module.css";

/** A downloaded list may hold thousands: more are drawn as the end comes near. */
const drawnAtOnce = 100;

interface KeywordRulesProps {
  /**
   * Each rule is the key of its item, so none may occur twice; the blocker's list has none that
   * differ only in case.
   */
  rules: readonly string[];
  onRemove: (rule: string) => void;
  /** The last one was removed, and the keyboard has to go elsewhere. */
  onEmptied: () => void;
}

export function KeywordRules({ rules, onRemove, onEmptied }: KeywordRulesProps) {
  const { l10n } = useL10n();
  const [count, setCount] = useState(drawnAtOnce);
  const list = useRef<HTMLUListElement>(null);
  const end = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Made anew for each count, because a new observer reports at once where the end is. Rows are
    // therefore added until the end is over 600 pixels away or all are drawn: 250 rules take the
    // count from 100 to 200 to 300, where watching stops.
    const observer = new IntersectionObserver(
      ([entry]) => entry!.isIntersecting && setCount(count + drawnAtOnce),
      { rootMargin: "600px" },
    );
    if (count < rules.length) observer.observe(end.current!);
    return () => observer.disconnect();
  }, [count, rules.length]);

  const remove = (index: number) => {
    // The drawn rows have one button each, so a button's place equals its rule's index.
    const buttons = list.current!.querySelectorAll("button");
    // The row below, or the one above for the last: of three rows, removing index 2 goes to index
    // 1.
    const next = buttons[index + 1] ?? buttons[index - 1];
    if (next) next.focus({ preventScroll: true });
    else onEmptied();
    // Comes last, because a focused button that leaves the page would drop the keyboard's place.
    onRemove(rules[index]!);
  };
  return (
    <SettingsCard>
      <ul ref={list} className={styles.rules}>
        {rules.slice(0, count).map((rule, index) => (
          <li key={rule}>
            {index > 0 && <InsetDivider inset={47} />}
            <div className={styles.rule}>
              <AppIcon icon="tag" size={19} color="var(--tag-red)" />
              <span dir="auto" className={classNames(styles.text, text.body, text.oneLine)}>
                {rule}
              </span>
              <IconButton
                icon="close"
                size={16}
                label={labelled(l10n("chatInfoRemove"), rule)}
                onTap={() => remove(index)}
              />
            </div>
          </li>
        ))}
      </ul>
      <div ref={end} />
    </SettingsCard>
  );
}
