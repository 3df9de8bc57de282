/*
 * Shows a tall sheet with one tab per response and, below the tabs, the people who gave the
 * selected one. Callers supply the labels and a load function for each; nothing is asked for until
 * its tab is selected. The sheet keeps the promises by key, so going back to a tab reuses its
 * answer, while the list below is mounted anew for each key and handles loading, failure and
 * emptiness by itself.
 */
import { type ReactNode, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import type { Respondent } from "../model/records/Respondent.ts";
import styles from "./showRespondents.module.css";

/** One of the answers that people gave. */
export interface Response {
  /**
   * Has to be unique among the responses: it finds the first tab, identifies the tab to React and
   * names the remembered promise.
   */
  readonly key: string | number;
  readonly label: ReactNode;
  readonly load: () => Promise<readonly Respondent[]>;
}

/** Shows who gave each answer, beginning with one of them. */
export async function showRespondents(
  title: string,
  responses: readonly Response[],
  first: Response["key"],
): Promise<void> {
  await showAdaptiveSheet(() => <Respondents title={title} responses={responses} first={first} />, {
    isTall: true,
    label: title,
  });
}

interface RespondentsProps {
  title: string;
  responses: readonly Response[];
  first: Response["key"];
}

function Respondents({ title, responses, first }: RespondentsProps) {
  // An unknown key falls back to the first response, so the list mustn't be empty; both
  // showPollVoters and showReactionUsers check that before they call.
  const [selected, setSelected] = useState(() => responses.find(({ key }) => key === first) ?? responses[0]!);
  /** Each is asked for once while the sheet is open. */
  const asked = useRef(new Map<Response["key"], Promise<readonly Respondent[]>>());
  // The promise itself is remembered, not its result, so a tab that is left and selected again
  // while loading doesn't ask twice.
  const load = ({ key, load: ask }: Response) => {
    const people = asked.current.get(key) ?? ask();
    asked.current.set(key, people);
    // A failed request is forgotten, or a retry would get the same rejection back. The caller
    // still sees the failure, since the original promise is returned and not the one that catch()
    // makes.
    people.catch(() => asked.current.delete(key));
    return people;
  };
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <Choices role="tablist" aria-label={title} className={styles.tabs}>
        {responses.map((response) => (
          <Pressable
            key={response.key}
            role="tab"
            aria-selected={response === selected}
            className={classNames(text.body, styles.tab)}
            onTap={() => setSelected(response)}
          >
            {response.label}
          </Pressable>
        ))}
      </Choices>
      <People key={selected.key} load={() => load(selected)} />
    </div>
  );
}

function People({ load }: { load: () => Promise<readonly Respondent[]> }) {
  const { l10n } = useL10n();
  const { value: people = [], isLoading, hasFailed, error, reload } = useLoaded(load);
  // During a retry isLoading is true, so the loading note takes the place of the failure.
  if (hasFailed && !isLoading) return <LoadFailure error={error} onRetry={() => void reload()} />;
  // No value yet and an empty result both come out as an empty list; isLoading tells which note
  // fits.
  if (people.length === 0)
    return (
      <p className={classNames(text.body, styles.note)}>
        {l10n(isLoading ? "contactsLoading" : "sharedMediaEmpty")}
      </p>
    );
  return (
    <ul className={styles.list}>
      {people.map(({ name, photo, date }, index) => (
        <li key={index} className={styles.row}>
          <PhotoAvatar title={name} photo={photo} size={44} />
          <span dir="auto" className={classNames(text.title, text.oneLine, styles.name)}>
            {name}
          </span>
          <time className={text.caption}>{DateText.listLabel(date)}</time>
        </li>
      ))}
    </ul>
  );
}
