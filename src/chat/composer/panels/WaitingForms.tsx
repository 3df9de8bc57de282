/*
 * Offers a row for each kind of form that was begun and not sent, and a tap on it goes on with
 * that form. Each row watches its own unfinished form in the view model and draws nothing until
 * that one is waiting.
 */
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon, type AppIconName } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { AnyKey } from "../../../l10n/AppLocalizations.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import text from "../../../theme/text.module.css";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { PanelActions } from "./PanelActions.ts";
import styles from "./panels.module.css";

/**
 * `as const` keeps each `kind` a literal, as `unfinished` and `goOn` are given it, while
 * `satisfies` checks icons and labels without widening them.
 */
const forms = [
  { kind: "poll", icon: "poll", label: "composerPoll" },
  { kind: "checklist", icon: "listChecks", label: "composerChecklist" },
  { kind: "media", icon: "fileSolid", label: "topicPostContentFile" },
] as const satisfies readonly { kind: string; icon: AppIconName; label: AnyKey }[];

interface WaitingFormsProps {
  vm: ChatViewModel;
  actions: PanelActions;
}

/** What came here from a topic that was deleted, or back from Telegram: it takes nobody away from what they are doing. */
export function WaitingForms({ vm, actions }: WaitingFormsProps) {
  // The live region is there even when no row is, because screen readers announce reliably only
  // what is added to a region they already know.
  return (
    <div aria-live="polite">
      {forms.map((form) => (
        <WaitingForm key={form.kind} vm={vm} actions={actions} {...form} />
      ))}
    </div>
  );
}

function WaitingForm({ vm, actions, kind, icon, label }: WaitingFormsProps & (typeof forms)[number]) {
  const { t } = useL10n();
  const name = useTelegramText()(label);
  const isWaiting = useSelector(vm.unfinished(kind), (form) => form.isWaiting);
  // Comes after the hooks, so their order stays the same when a form starts or stops waiting.
  if (!isWaiting) return null;
  return (
    <Pressable className={styles.waiting} onTap={() => void actions.goOn(kind)}>
      <AppIcon icon={icon} size={16} color="var(--brand)" />
      <span className={classNames(text.footnote, text.oneLine)}>{t("composerUnsent", { value1: name })}</span>
      <AppIcon icon="chevronRight" size={14} />
    </Pressable>
  );
}
