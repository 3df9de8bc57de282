import { useState } from "react";
import { classNames } from "../base/classNames.ts";
import { useIsShown } from "../base/useIsShown.ts";
import { useSelector } from "../base/useSelector.ts";
import type { Question } from "../chats/partings/Question.ts";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { useDialogAction } from "../components/overlay/useDialogAction.ts";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import type { AnyKey } from "../l10n/AppLocalizations.ts";
import { groupText } from "../l10n/groupText.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { useClosePage } from "../navigation/usePage.ts";
import text from "../theme/text.module.css";
import type { ChatInfoViewModel } from "./model/ChatInfoViewModel.ts";
import styles from "./PartingCard.module.css";

/** Clearing, leaving and deleting: each asks first, and closes the page once it is done. */
export function PartingCard({ model }: { model: ChatInfoViewModel }) {
  const { partings } = useAccount().chats;
  const closePage = useClosePage();
  const { chatId } = model;
  const summary = useSelector(model, (chat) => chat.summary);
  const isSecret = useSelector(model, (chat) => chat.isSecret);
  const isMember = useSelector(model, (chat) => chat.isGroupOrChannel && chat.ownRights.isMember);
  const canClear = useSelector(model, (chat) => chat.canClearHistory);
  if (!summary) return null;

  const clearing = [
    partings.clearingQuestion(summary),
    {
      title: "chatInfoConfirmAgain",
      message: "chatClearFinalText",
      confirmText: "chatInfoConfirmClearHistory",
    },
  ];
  if (isSecret) {
    return (
      <SettingsCard>
        <PartingRow
          label="secretChatDelete"
          questions={async () => [partings.deletionQuestion(summary)]}
          act={() => partings.deleteSecretChat(chatId)}
          onDone={() => closePage(true)}
        />
      </SettingsCard>
    );
  }
  if (!canClear && !isMember) return null;
  return (
    <SettingsCard>
      {canClear && (
        <PartingRow
          label="chatInfoClearHistory"
          questions={async () => clearing}
          act={() => partings.clearHistory(chatId)}
          onDone={() => closePage()}
        />
      )}
      {canClear && isMember && <InsetDivider />}
      {isMember && (
        <PartingRow
          label={groupText("chatInfoLeaveGroup", model.isChannel)}
          questions={async () => [await partings.leavingQuestion(summary)]}
          act={() => partings.leave(chatId)}
          onDone={() => closePage()}
        />
      )}
    </SettingsCard>
  );
}

interface PartingRowProps {
  label: AnyKey;
  /** All of them have to be answered with yes. */
  questions: () => Promise<readonly Question[]>;
  act: () => Promise<void>;
  onDone: () => void;
}

function PartingRow({ label, questions, act, onDone }: PartingRowProps) {
  const { l10n } = useL10n();
  const [isWaiting, setWaiting] = useState(false);
  const isShown = useIsShown();
  const waitFor = async <T,>(work: Promise<T>): Promise<T> => {
    setWaiting(true);
    return work.finally(() => setWaiting(false));
  };
  const { run } = useDialogAction<void>(async () => {
    for (const question of await waitFor(questions())) {
      if (!isShown.current || !(await confirmDialog({ ...question, destructive: true }))) return false;
    }
    if (!isShown.current) return false;
    try {
      await waitFor(act());
      return true;
    } catch (error) {
      showFailure(error);
      return false;
    }
  }, onDone);
  return (
    <Pressable className={classNames(styles.row, text.body)} aria-busy={isWaiting} onTap={() => run()}>
      {l10n(label)}
      {isWaiting && <ProgressRing size={16} color="currentColor" />}
    </Pressable>
  );
}
