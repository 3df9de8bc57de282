import { useEffect, useMemo, useRef, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { HeaderAction } from "../../components/HeaderAction.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { RowSearch } from "../../components/rows/RowSearch.tsx";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { usePageState } from "../../navigation/usePage.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import page from "../../theme/page.module.css";
import { ContactPickerRow } from "./ContactPickerRow.tsx";
import styles from "./ContactPickerView.module.css";
import { findContacts } from "./findContacts.ts";

const nobody: readonly number[] = [];

/** Lets the user choose any number of contacts. What follows is up to `onSubmit`. */
export function ContactPickerView(props: Pages["contactPicker"]["input"]) {
  const { title, onSubmit, kept, doneLabel = "addMembersDone", onSkip } = props;
  const { l10n, t } = useL10n();
  const { contacts, people } = useAccount();
  const [isBusy, setBusy] = usePageState("isBusy", false);
  const { value, change } = useUnfinished({
    initial: nobody,
    kept,
    isBusy,
    question: "discardChangesQuestion",
  });
  const chosen = useMemo(() => new Set(value), [value]);
  const [query, setQuery] = usePageState("query", "");
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const keys = useRef<RowKeys>(null);
  const { ids, isLoading, hasFailed } = useSelector(
    contacts,
    ({ ids, isLoading, hasFailed }) => ({ ids, isLoading, hasFailed }),
    shallowEqual,
  );
  useEffect(() => void contacts.load(), [contacts]);
  const found = useMemo(() => findContacts(ids, query, people), [ids, query, people]);

  const toggle = (userId: number) => {
    if (isBusy) return;
    const next = new Set(chosen);
    if (!next.delete(userId)) next.add(userId);
    change([...next]);
  };
  const submit = async () => {
    setBusy(true);
    try {
      // Not by the list: it may still be on its way.
      await onSubmit(value);
    } catch (error) {
      showFailure(error);
    }
    setBusy(false);
  };
  const doneText = chosen.size > 0 ? t("addMembersDoneWithCount", { value1: chosen.size }) : l10n(doneLabel);
  return (
    <div className={page.page}>
      <NavHeader
        title={title}
        trailing={
          <>
            {onSkip && <HeaderAction label="createWizardSkip" isSecond disabled={isBusy} onTap={onSkip} />}
            <HeaderAction
              label={doneText}
              isBusy={isBusy}
              disabled={chosen.size === 0}
              onTap={() => void submit()}
            />
          </>
        }
      />
      <RowSearch keys={keys} value={query} onChange={setQuery} />
      <div ref={setScroller} className={page.scroller}>
        <VirtualRows
          ref={keys}
          scroller={scroller}
          count={found.length}
          rowHeight={60}
          label={l10n(title)}
          isMultiple
          isSelected={(index) => chosen.has(found[index]!)}
          keyAt={(index) => found[index]!}
          onOpen={(index) => toggle(found[index]!)}
        >
          {(index) => (
            <ContactPickerRow
              userId={found[index]!}
              isChosen={chosen.has(found[index]!)}
              onTap={() => toggle(found[index]!)}
            />
          )}
        </VirtualRows>
        {found.length === 0 && (
          <Nobody isLoading={isLoading} hasFailed={hasFailed} isSearching={ids.length > 0} />
        )}
      </div>
    </div>
  );
}

interface NobodyProps {
  isLoading: boolean;
  hasFailed: boolean;
  isSearching: boolean;
}

function Nobody({ isLoading, hasFailed, isSearching }: NobodyProps) {
  const { contacts } = useAccount();
  if (isLoading) {
    return (
      <div className={styles.loading}>
        <ProgressRing />
      </div>
    );
  }
  if (hasFailed) return <LoadFailure error={contacts.error} onRetry={() => void contacts.load()} />;
  return <EmptyState icon="people" title={isSearching ? "sharedMediaNoMatches" : "contactsNoContacts"} />;
}
