/*
 * Lets the user switch filtering, type rules, fetch more from a web address, and remove them. The
 * blocker owns the rules and the address that is in use; the page holds only what is typed, as
 * unfinished input that belongs to the account. A typed rule or address reaches the blocker when
 * its action is tapped, and selectors then bring the changed list back to the page.
 */
import { useRef, useState } from "react";
import { Reader } from "../../base/Reader.ts";
import { useIsShown } from "../../base/useIsShown.ts";
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { SettingsActionField } from "../../components/settings/SettingsActionField.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import { Unfinished } from "../../tdlib/Unfinished.ts";
import text from "../../theme/text.module.css";
import { KeywordRules } from "./KeywordRules.tsx";

/**
 * What stands in the two fields, not yet handed to the blocker.
 */
interface Typed {
  readonly rule: string;
  readonly listUrl: string;
}

/**
 * Must name the same fields as Typed, since kept input is read back through it.
 */
const unfinishedRules = Unfinished.kind(
  "keywords",
  Reader.fields<Typed>({ rule: Reader.text, listUrl: Reader.text }),
);

/** Whose messages nobody wants to see: by rules that the user types, or fetches as a list. */
export function KeywordBlockerView() {
  const { keywordBlocker: blocker, platform } = useModels();
  const isFiltering = useSelector(blocker, ({ filteringEnabled }) => filteringEnabled);
  // Works as a selector because the blocker puts a new list in place of the old one at each
  // change.
  const rules = useSelector(blocker, ({ keywords }) => keywords);
  const { td } = useAccount();
  const { value: typed, change } = useUnfinished<Typed>({
    initial: { rule: "", listUrl: blocker.listUrl },
    kept: unfinishedRules(td, "typed"),
  });
  const { rule, listUrl } = typed;
  const [isLoading, setLoading] = useState(false);
  const isShown = useIsShown();
  const ruleField = useRef<HTMLInputElement>(null);

  // The field is emptied even when the blocker leaves its list alone, as for a blank rule or one
  // that is there in another case. The rest of what is typed is copied, or the address would be
  // lost.
  const add = () => {
    blocker.add(rule);
    change({ ...typed, rule: "" });
  };
  const download = async () => {
    // Has to come first: refreshFromUrl takes no address but uses the blocker's own. The address
    // is thereby stored even if the download fails.
    blocker.setListUrl(listUrl);
    setLoading(true);
    // A failure becomes a value here, so that both outcomes pass through the same lines below.
    const added = await blocker.refreshFromUrl(platform.http).catch((error: Error) => error);
    // The user may have left while the list was loading. The blocker has saved the new rules by
    // then; only the page's state and the notices are skipped.
    if (!isShown.current) return;
    setLoading(false);
    // Otherwise it is the number of rules that were new: a list of three of which the user has two
    // gives 1, and 0 means there was nothing to add.
    if (added instanceof Error) showFailure(added, "keywordBlockerDownloadFailed");
    else if (added < 1) showToast("keywordBlockerRulesUpToDate");
    else showToast(AppStrings.t("keywordBlockerRulesAdded", { value1: added }));
  };

  // The list of rules is there only while it has any, and the description stands in for it.
  // Removing the last rule thus takes its button away, so the focus goes to the field for rules.
  return (
    <SettingsPage title="keywordBlockerTitle">
      <SettingsCard>
        <SettingsSwitchRow
          title="keywordBlockerFilteringEnabled"
          value={isFiltering}
          onChange={(value) => blocker.setFilteringEnabled(value)}
        />
      </SettingsCard>
      <SettingsCard>
        <SettingsActionField
          ref={ruleField}
          className={text.bodyLarge}
          placeholder="keywordBlockerInputPlaceholder"
          value={rule}
          onChange={(next) => change({ ...typed, rule: next })}
          action="imageEditAdd"
          onAction={add}
        />
      </SettingsCard>
      <SettingsSection note={rules.length > 0 ? undefined : "keywordBlockerDescription"}>
        <SettingsActionField
          leading={<AppIcon icon="link" size={19} color="var(--brand)" />}
          inputMode="url"
          placeholder="keywordBlockerListUrl"
          value={listUrl}
          onChange={(next) => change({ ...typed, listUrl: next })}
          action="keywordBlockerDownload"
          isBusy={isLoading}
          onAction={() => void download()}
        />
      </SettingsSection>
      {rules.length > 0 && (
        <KeywordRules
          rules={rules}
          onRemove={(removed) => blocker.remove(removed)}
          onEmptied={() => ruleField.current?.focus()}
        />
      )}
    </SettingsPage>
  );
}
