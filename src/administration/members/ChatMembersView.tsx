import { useRef, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { SearchField } from "../../components/frosted/SearchField.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { PagesEnd } from "../../components/rows/PagesEnd.tsx";
import { useSearchTop } from "../../components/rows/useSearchTop.ts";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useReturn } from "../../components/useReturn.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { formatNumber } from "../../l10n/formats.ts";
import { groupText } from "../../l10n/groupText.ts";
import { named } from "../../l10n/named.ts";
import { isLackOfRights } from "../../l10n/refusalText.ts";
import { useTelegramText } from "../../l10n/useTelegramText.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { usePageModel, usePageState } from "../../navigation/usePage.ts";
import { usePeople } from "../../people/usePeople.ts";
import page from "../../theme/page.module.css";
import { ChatMembers } from "./ChatMembers.ts";
import styles from "./ChatMembersView.module.css";
import type { GroupMember } from "./GroupMember.ts";
import { MemberRow } from "./MemberRow.tsx";

/** Who belongs to a group or channel. A long press, a right click the menu key or Delete removes somebody. */
export function ChatMembersView({ chatId }: Pages["chatMembers"]["input"]) {
  const texts = useTelegramText();
  const account = useAccount();
  const members = usePageModel("members", () => new ChatMembers(account, chatId));
  const [query, setQuery] = usePageState("query", "");
  const isChannel = usePeople(chatId, (people) => people.isChannel(chatId));
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const keys = useRef<RowKeys>(null);
  const count = useSelector(members, ({ all }) => all?.count ?? 0);
  const shown = useSelector(members, (model) => model.shown);
  const leaving = useSelector(members.removals, ({ underWay }) => underWay);
  const { items, state } = useSelector(members, ({ items, state }) => ({ items, state }), shallowEqual);
  useSearchTop(scroller, shown);
  // Others may have made somebody an administrator.
  useReturn(() => shown?.renew());

  const remove = async (member: GroupMember, onRemove?: () => void) => {
    const { userId } = member;
    const { people } = account;
    if (leaving.has(userId) || !members.canRemove(member)) return;
    const username = people.person(userId)?.username;
    const name = named(people.nameOf(userId)) + (username ? ` (@${username})` : "");
    const question = groupText("chatMembersRemoveMemberConfirmation", isChannel);
    const isWanted = await confirmDialog({
      title: "chatMembersRemoveMemberTitle",
      message: `${AppStrings.t(question, { value1: name })}\n${AppStrings.t("chatMembersRemovedStayOut")}`,
      confirmText: "chatInfoRemove",
      destructive: true,
    });
    if (!isWanted) return;
    onRemove?.();
    try {
      await members.remove(userId);
    } catch (error) {
      if (isLackOfRights(error)) showToast("chatMembersRemoveFailedPermission");
      else showFailure(error);
    }
  };
  // Whoever walks by keyboard goes on beside the one who leaves.
  const removeByKey = (index: number) =>
    void remove(items[index]!, () => keys.current?.goTo(index + (index + 1 < items.length ? 1 : -1)));
  const title =
    count > 0
      ? texts(groupText("chatMembersTitleWithCount", isChannel), { value1: formatNumber(count) })
      : texts(groupText("chatInfoGroupMembers", isChannel));
  return (
    <div className={page.page}>
      <NavHeader title={title} />
      <SearchField
        className={styles.search}
        value={query}
        onChange={(next) => {
          setQuery(next);
          members.type(next);
        }}
      />
      <div ref={setScroller} className={page.scroller}>
        <VirtualRows
          ref={keys}
          scroller={scroller}
          count={items.length}
          rowHeight={60}
          label={title}
          keyAt={(index) => items[index]!.userId}
          onOpen={() => {}}
          onMenu={removeByKey}
          onDelete={removeByKey}
          onNearEnd={() => void members.loadMore()}
        >
          {(index) => {
            const member = items[index]!;
            const isLeaving = leaving.has(member.userId);
            return (
              <MemberRow
                member={member}
                isChannel={isChannel}
                isLeaving={isLeaving}
                onRemove={() => void remove(member)}
              />
            );
          }}
        </VirtualRows>
        {state === "complete" && items.length === 0 && (
          <EmptyState icon="people" title="sharedMediaNoMatches" />
        )}
        <PagesEnd list={members} />
      </div>
    </div>
  );
}
