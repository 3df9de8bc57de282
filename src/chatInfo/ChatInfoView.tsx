/*
 * Builds the info page of a chat from cards that share one view model. The outer component first
 * settles which chat is meant, and the inner one creates the model for it, connects it while
 * mounted and hands it to the cards. Each card selects what it needs from the model, so this
 * component only decides which of them appear.
 */
import { useEffect, useState } from "react";
import { useSelector } from "../base/useSelector.ts";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { SettingsFacts } from "../components/settings/SettingsFacts.tsx";
import { SettingsPage } from "../components/settings/SettingsPage.tsx";
import { useAccount } from "../models/useAccount.ts";
import type { Pages } from "../navigation/Pages.ts";
import { usePeople } from "../people/usePeople.ts";
import { GroupAppsCard } from "./GroupAppsCard.tsx";
import { HeadCard } from "./HeadCard.tsx";
import { MemberCard } from "./MemberCard.tsx";
import { ChatInfoViewModel } from "./model/ChatInfoViewModel.ts";
import { PagesCard } from "./PagesCard.tsx";
import { PartingCard } from "./PartingCard.tsx";
import { SwitchesCard } from "./SwitchesCard.tsx";

/** What belongs to a chat beside its messages, and what the user can do with the chat as a whole. */
export function ChatInfoView(props: Pages["chatInfo"]["input"]) {
  // What a group left behind has no members, and nothing can be set there.
  const chatId = usePeople(props.chatId, (people) => people.presentChat(props.chatId));
  // The model is made once per mounted `ChatInfo`, so the key is what replaces it when
  // `presentChat` gives another id. The `chatId` has to follow the spread props to win over the
  // one among them.
  return (
    <SettingsPage title="chatInfoTitle">
      <ChatInfo key={chatId} {...props} chatId={chatId} />
    </SettingsPage>
  );
}

function ChatInfo({ chatId, title }: Pages["chatInfo"]["input"]) {
  const account = useAccount();
  // The initializer runs on mounting only; later changes of `title` in the props don't reach the
  // model.
  const [model] = useState(() => new ChatInfoViewModel(chatId, title, account));
  useEffect(() => {
    model.connect();
    return () => model.dispose();
  }, [model]);
  const isGroup = useSelector(model, (chat) => chat.isGroupOrChannel);
  const isClosed = useSelector(model, (chat) => chat.isClosed);
  const hasFailed = useSelector(model, (chat) => chat.hasFailed);
  const description = useSelector(model, (chat) => chat.description);
  // A failed load adds a notice with a retry but hides no card. A closed chat loses the pages,
  // apps and switches, while the head and the parting card remain.
  return (
    <>
      <HeadCard model={model} />
      {hasFailed && <LoadFailure error={model.error} onRetry={() => void model.load()} />}
      <SettingsFacts facts={{ createChannelDescriptionHint: description }} />
      {isGroup && <MemberCard model={model} />}
      {!isClosed && (
        <>
          <PagesCard model={model} />
          {isGroup && <GroupAppsCard model={model} />}
          <SwitchesCard model={model} />
        </>
      )}
      <PartingCard model={model} />
    </>
  );
}
