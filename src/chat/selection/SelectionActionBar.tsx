import { useEffect, useEffectEvent, useState } from "react";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { MessageActions } from "../actions/MessageActions.ts";
import { useChatScreen } from "../screen/ChatScreen.ts";
import styles from "./selectionBars.module.css";

/** In place of the input bar while messages are being selected: what can be done with all of them. */
export function SelectionActionBar() {
  const { l10n } = useL10n();
  const { readLater } = useAccount();
  const navigator = useNavigator();
  const { model, state } = useChatScreen();
  const { selection } = state;
  const [isBusy, setBusy] = useState(false);

  /** One at a time: a second click mustn't forward everything twice. */
  const run = (work: (ids: readonly number[]) => Promise<boolean>) => async () => {
    if (isBusy) return;
    setBusy(true);
    try {
      if (await work(selection.ids)) selection.end();
    } catch (error) {
      showFailure(error);
    } finally {
      setBusy(false);
    }
  };
  const actions = new MessageActions(model, navigator, readLater);
  const save = async (ids: readonly number[]) => {
    try {
      const count = await model.saveToFavoritesMany(ids);
      if (!model.isDisposed) showToast(AppStrings.t("chatMessagesSavedCount", { value1: count }));
      return true;
    } catch (error) {
      if (!model.isDisposed) showFailure(error, "chatSaveFailed");
      return false;
    }
  };
  const copy = useEffectEvent((event: ClipboardEvent) => {
    if (event.defaultPrevented || getSelection()?.isCollapsed === false) return;
    event.preventDefault();
    void run((ids) => actions.copyMany(ids))();
  });
  useEffect(() => {
    document.addEventListener("copy", copy);
    return () => document.removeEventListener("copy", copy);
  }, []);
  const common = { size: 26, target: 52, disabled: isBusy };
  return (
    <FrostedBar className={styles.bottom}>
      <div className={styles.actions} role="toolbar" aria-label={l10n("messageActionMultiSelect")}>
        <IconButton
          {...common}
          icon="forward"
          label={l10n("messageActionForward")}
          onTap={run((ids) => actions.forwardMany(ids))}
        />
        <IconButton
          {...common}
          icon="savedMessages"
          label={l10n("messageActionFavorite")}
          onTap={run(save)}
        />
        <IconButton
          {...common}
          icon="trash"
          label={l10n("chatDelete")}
          onTap={run((ids) => actions.deleteMany(ids))}
        />
        <IconButton
          {...common}
          icon="more"
          label={l10n("commonMoreActions")}
          onTap={() => showToast("chatMoreActionsUnsupported")}
        />
      </div>
    </FrostedBar>
  );
}
