/*
 * Previews the members of a group or channel in a grid and offers to invite or remove people. The
 * view model tells what the user may do, while its `members` object separately holds the previewed
 * ids, their loading state and the retry. From these the card chooses between a bare header, blank
 * tiles, member tiles and a failure notice. Member tiles, the header and the remove tile all lead
 * to the full list.
 */
import { shallowEqual, useSelector } from "../base/useSelector.ts";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { PhotoAvatar } from "../components/pictures/PhotoAvatar.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import { groupText } from "../l10n/groupText.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useTelegramText } from "../l10n/useTelegramText.ts";
import { useNavigator } from "../navigation/usePage.ts";
import { usePerson } from "../people/usePeople.ts";
import { BlankTile, GridTile, TileIcon } from "./GridTile.tsx";
import type { ChatInfoViewModel } from "./model/ChatInfoViewModel.ts";
import { TileCard } from "./TileCard.tsx";

/**
 * The most rows that the preview is cut to, action tiles included.
 */
const rows = 3;

/** Who belongs to a group or channel: the first few, and the ways to all of them. */
export function MemberCard({ model }: { model: ChatInfoViewModel }) {
  const { chatId, members } = model;
  const navigator = useNavigator();
  const { l10n, t } = useL10n();
  const telegramText = useTelegramText();
  const count = useSelector(model, (chat) => chat.memberCount);
  const canSeeMembers = useSelector(model, (chat) => chat.canSeeMembers);
  // Compared field by field, so a new object with the same rights doesn't draw the card again.
  const rights = useSelector(model, (chat) => chat.ownRights, shallowEqual);
  const userIds = useSelector(members, (preview) => preview.items);
  const hasFailed = useSelector(members, (preview) => preview.state === "failed");

  const openMembers = () => void navigator.push("chatMembers", { chatId });
  const openInvitation = () => void navigator.push("addMembers", { chatId });
  // A count of zero is left out, and without the right to see members the row can't be tapped.
  const header = (
    <SettingsRow
      title={telegramText(groupText("chatInfoGroupMembers", model.isChannel))}
      value={count > 0 ? t("topicChatMemberCount", { value1: count }) : undefined}
      chevron={canSeeMembers}
      onTap={canSeeMembers ? openMembers : undefined}
      disabled={!canSeeMembers}
    />
  );
  // With neither right there is nothing to put in the grid. Who may only invite still gets the
  // grid, for the invite tile.
  if (!canSeeMembers && !rights.canInviteUsers) return <SettingsCard>{header}</SettingsCard>;
  // Places to keep free at the end: with 5 columns and both rights, 5 * 3 - 2 leaves 13 for
  // members.
  const actionCount = Number(rights.canInviteUsers) + Number(rights.canRestrictMembers);
  // Requires an empty list, so blanks and members never stand side by side, and a failure takes
  // the blanks away.
  const isWaiting = canSeeMembers && userIds.length === 0 && !hasFailed;
  const blanks = Array.from({ length: isWaiting ? members.expected : 0 }, (_, index) => (
    <BlankTile key={index} />
  ));
  return (
    <TileCard
      header={header}
      footer={
        hasFailed &&
        canSeeMembers &&
        rights.isMember && <LoadFailure error={members.error} onRetry={() => void members.retry()} />
      }
    >
      {(columns) => (
        <>
          {blanks.slice(0, columns * rows - actionCount)}
          {userIds.slice(0, columns * rows - actionCount).map((userId) => (
            <MemberTile key={userId} userId={userId} onTap={openMembers} />
          ))}
          {rights.canInviteUsers && (
            <GridTile label={l10n("topicChatInvite")} onTap={openInvitation}>
              <TileIcon icon="plus" />
            </GridTile>
          )}
          {rights.canRestrictMembers && (
            <GridTile label={l10n("chatInfoRemove")} onTap={openMembers}>
              <TileIcon icon="minus" />
            </GridTile>
          )}
        </>
      )}
    </TileCard>
  );
}

/**
 * Looks up its own person, so a tile can follow that person by itself. One who isn't known yet
 * takes no room in the grid.
 */
function MemberTile({ userId, onTap }: { userId: number; onTap: () => void }) {
  const person = usePerson(userId);
  if (!person) return null;
  return (
    <GridTile label={person.name} onTap={onTap}>
      <PhotoAvatar title={person.name} photo={person.photo} size={48} />
    </GridTile>
  );
}
