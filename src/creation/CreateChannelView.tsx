import { useContext } from "react";
import { classNames } from "../base/classNames.ts";
import { shallowEqual, useSelector } from "../base/useSelector.ts";
import { useTypedText } from "../components/controls/useTypedText.ts";
import { HeaderAction } from "../components/HeaderAction.tsx";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../components/settings/SettingsPage.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useLeaving } from "../navigation/useLeaving.ts";
import { PageContext, useClosePage, useLatestNavigator, usePageState } from "../navigation/usePage.ts";
import text from "../theme/text.module.css";
import { ChannelAddressView } from "./ChannelAddressView.tsx";
import styles from "./creation.module.css";
import type { CreatedChat } from "./NewChat.ts";
import { NewChatHead } from "./NewChatHead.tsx";
import { openNewChat } from "./openNewChat.ts";
import { useNewChat } from "./useNewChat.ts";

/** TDLib cuts off the rest without a word. */
const longestDescription = 255;

/** Makes a channel, and then asks how people come into it. */
export function CreateChannelView() {
  const [created, setCreated] = usePageState<CreatedChat | undefined>("created", undefined);
  return created ? <ChannelAddressView channel={created} /> : <ChannelForm onCreated={setCreated} />;
}

function ChannelForm({ onCreated }: { onCreated: (channel: CreatedChat) => void }) {
  const { l10n } = useL10n();
  const navigator = useLatestNavigator();
  const entry = useContext(PageContext);
  const { chat, pickPhoto, create } = useNewChat("channel");
  const { form, isBusy } = useSelector(chat, ({ form, isBusy }) => ({ form, isBusy }), shallowEqual);
  const title = form.title.trim();
  const description = useTypedText({
    value: form.description,
    onChange: (description) => chat.change({ description }),
    maxLength: longestDescription,
  });
  const close = useClosePage();
  useLeaving({
    isBusy: false,
    isWritten: () => !chat.isBusy && chat.isBegun,
    onLeave: () => {
      if (!chat.isBusy) chat.discard();
      close();
    },
  });
  const finish = async () => {
    const created = title && (await create(title, "chatListCreateChannelFailed"));
    if (!created) return;
    if (entry?.navigator) onCreated(created);
    else openNewChat(navigator(), created);
  };
  return (
    <SettingsPage
      title="chatListCreateChannel"
      trailing={
        <HeaderAction
          label="addMembersDone"
          isBusy={isBusy}
          disabled={title === ""}
          onTap={() => void finish()}
        />
      }
    >
      <SettingsCard>
        <NewChatHead
          form={form}
          hint="chatListChannelName"
          disabled={isBusy}
          onChange={(title) => chat.change({ title })}
          onPickPhoto={pickPhoto}
        >
          <InsetDivider inset={0} />
          <textarea
            autoComplete="off"
            dir="auto"
            className={classNames(styles.description, text.body)}
            rows={3}
            placeholder={l10n("createChannelDescriptionHint")}
            aria-label={l10n("createChannelDescriptionHint")}
            readOnly={isBusy}
            {...description}
          />
        </NewChatHead>
      </SettingsCard>
      <p className={classNames(styles.note, text.footnote)}>{l10n("createChannelDescription")}</p>
    </SettingsPage>
  );
}
