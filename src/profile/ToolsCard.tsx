/*
 * Offers a user's music, the search in the chat and, for somebody who can have one, a secret chat.
 * The search is left to the caller through onSearch, while the secret chat is created here and
 * then opened by its new chat id. Only one such request runs at a time.
 */
import { useRef } from "react";
import { AppIcon } from "../components/icons/AppIcon.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { useNavigator } from "../navigation/usePage.ts";
import { bioOf } from "./bioOf.ts";
import { musicNamedIn } from "./music/findNamedMusic.ts";
import { ProfileMusicRow } from "./music/ProfileMusicRow.tsx";
import type { Profile } from "./useProfile.ts";

/** What there is to hear and to do. */
export function ToolsCard({ profile, onSearch }: { profile: Profile; onSearch: () => void }) {
  const { l10n } = useL10n();
  const { info, isSomebody, name, userId } = profile;
  const startSecretChat = useSecretChat(userId, name);
  return (
    <SettingsCard>
      <ProfileMusicRow audio={info?.first_profile_audio} name={musicNamedIn(bioOf(info))} />
      <InsetDivider inset={50} />
      <SettingsRow
        title="chatInfoSearchHistory"
        value={l10n("profileDetailMediaFiles")}
        leading={<AppIcon icon="search" size={22} color="var(--brand)" />}
        onTap={onSearch}
      />
      {isSomebody && (
        <>
          <InsetDivider inset={50} />
          <SettingsRow
            title="secretChatStart"
            leading={<AppIcon icon="lock" size={22} color="var(--brand)" />}
            onTap={startSecretChat}
          />
        </>
      )}
    </SettingsCard>
  );
}

function useSecretChat(userId: number, name: string): () => void {
  const { td } = useAccount();
  const navigator = useNavigator();
  // A ref and not state, since a second tap may come before the next render and must already find
  // it set. Nothing drawn depends on it.
  const isStarting = useRef(false);
  const start = async () => {
    // Each request would make another one.
    if (isStarting.current) return;
    isStarting.current = true;
    // Taken before the wait, so that whoever has gone elsewhere meanwhile isn't pulled into the
    // new chat. The chat is created all the same.
    const isStillHere = navigator.markPlace();
    try {
      const { id: chatId } = await td.query({ "@type": "createNewSecretChat", user_id: userId });
      if (isStillHere()) void navigator.push("chat", { chatId, title: name });
    } catch (error) {
      showFailure(error, "secretChatFailed");
    } finally {
      // Released after a failure too, or the row would stay dead until it is mounted anew.
      isStarting.current = false;
    }
  };
  return () => void start();
}
