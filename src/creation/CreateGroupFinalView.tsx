import { classNames } from "../base/classNames.ts";
import { shallowEqual, useSelector } from "../base/useSelector.ts";
import { HeaderAction } from "../components/HeaderAction.tsx";
import { PhotoAvatar } from "../components/pictures/PhotoAvatar.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../components/settings/SettingsPage.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useLatestNavigator } from "../navigation/usePage.ts";
import { usePerson } from "../people/usePeople.ts";
import text from "../theme/text.module.css";
import styles from "./creation.module.css";
import { NewChatHead } from "./NewChatHead.tsx";
import { openNewChat } from "./openNewChat.ts";
import { useNewChat } from "./useNewChat.ts";

/** Makes the group of the chosen people. */
export function CreateGroupFinalView({ userIds }: { userIds: readonly number[] }) {
  const { l10n, t } = useL10n();
  const navigator = useLatestNavigator();
  const { chat, pickPhoto, create } = useNewChat("group");
  const { form, isBusy } = useSelector(chat, ({ form, isBusy }) => ({ form, isBusy }), shallowEqual);
  const finish = async () => {
    const title = form.title.trim() || l10n("chatInfoGroupChat");
    const created = await create(title, "createGroupFailed", userIds);
    if (created) openNewChat(navigator(), created);
  };
  return (
    <SettingsPage
      title="createGroupSetNameTitle"
      trailing={<HeaderAction label="addMembersDone" isBusy={isBusy} onTap={() => void finish()} />}
    >
      <SettingsCard>
        <NewChatHead
          form={form}
          hint="groupManagementGroupName"
          disabled={isBusy}
          onChange={(title) => chat.change({ title })}
          onPickPhoto={pickPhoto}
          onSubmit={finish}
        />
      </SettingsCard>
      <section>
        <h2 className={classNames(styles.caption, text.footnote)}>
          {t("createGroupMembersWithCount", { value1: userIds.length })}
        </h2>
        <SettingsCard>
          <ul className={styles.members}>
            {userIds.map((userId) => (
              <Member key={userId} userId={userId} />
            ))}
          </ul>
        </SettingsCard>
      </section>
    </SettingsPage>
  );
}

function Member({ userId }: { userId: number }) {
  const person = usePerson(userId);
  const name = person?.name ?? "";
  return (
    <li className={styles.member}>
      <PhotoAvatar title={name} photo={person?.photo} size={40} />
      <span dir="auto" className={classNames(text.oneLine, text.body)}>
        {name}
      </span>
    </li>
  );
}
